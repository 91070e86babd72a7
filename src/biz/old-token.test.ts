// Five calls go past the request layer, with headers or bodies of their own. Their token must not grow old there.
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { localAddress } from '@/kit/address'
import type { Upload } from '@/kit/upload'
import { uploadFile } from '@/tamsel/api/infra/file'
import { useUserStore } from '@/tamsel/stores/user'
import { ChatApi, type ChatStreamFrame } from './api/chat'
import { askAi } from './studio/api/client'
import { uploadAiFile } from './studio/api/upload'
import { generateDigitalHumanScriptStream } from './studio/api/write-stream'

const PICTURE = [
  '--cut',
  'Content-Disposition: form-data; name="file"; filename="a.png"',
  'Content-Type: image/png',
  '',
  'png',
  '--cut--',
  '',
].join('\r\n')

vi.mock(import('@/kit/upload'), async original => ({
  ...(await original()),
  // An upload needs XMLHttpRequest, which the stand-in does not answer here.
  async uploadFile({ url, header }: Upload) {
    const headers = { ...header, 'Content-Type': 'multipart/form-data; boundary=cut' }
    const response = await fetch(localAddress(url), { method: 'POST', headers, body: PICTURE })
    return { statusCode: response.status, data: await response.text() }
  },
}))

const backend = useStandIn()
const REFRESH = '/member/auth/refresh-token'
const UPLOAD = '/infra/file/upload'
const MESSAGE = { conversationId: 51006, content: '你好', attachmentUrls: [], useContext: true, useSearch: false }

async function chat() {
  const frames: ChatStreamFrame[] = []
  await ChatApi.sendChatMessageStream(MESSAGE, { onChunk: frame => frames.push(frame) })
  return frames.map(({ data }) => data?.receive?.content ?? '').join('')
}

describe.each([
  ['the works', '/ai/order/page', () => askAi('/ai/order/page?pageNo=1&pageSize=10'), { code: 0 }],
  ['an upload of the studio', UPLOAD, () => uploadAiFile('blob:a'), { url: expect.stringContaining('.png') }],
  ['the writer', '/ai/write/digital-human/stream', generateDigitalHumanScriptStream, expect.stringMatching(/^大家好/)],
  ['the assistant', '/ai/chat/message/send-stream', chat, expect.stringContaining('你好！')],
  ['an upload', UPLOAD, () => uploadFile('blob:a'), { code: 0, data: expect.stringContaining('.png') }],
])('%s', (_sender, path, send: () => Promise<unknown>, answer) => {
  beforeEach(async () => {
    await backend.control('nextChatReply', { thinkMs: 0, pauseMs: 0 })
    await backend.signIn()
  })

  test.each([
    ['as an answer', {}],
    ['with HTTP 401', { status: 401, answer: { code: 401, msg: '账号未登录' } }],
  ])('notices nothing of a token that is refused %s', async (_form, fault) => {
    await backend.expireTokens()
    if ('status' in fault) await backend.fail(path, fault)
    expect({ answer: await send() }).toMatchObject({ answer })
    expect(await backend.calls(REFRESH)).toHaveLength(1)
    expect(backend.toast()).toBeUndefined()
  })

  test('fails as without a connection when the renewal gets no answer, and then goes on', async () => {
    await backend.expireTokens()
    await backend.fail(REFRESH, { status: 502 })
    await expect(send()).rejects.toThrow(/网络|no answer/)
    expect(useUserStore().isLogin).toBe(true)
    await send()
  })
})
