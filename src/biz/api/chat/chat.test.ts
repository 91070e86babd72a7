import { describe, expect, test, vi } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import { refreshRuntimeDomains } from '@/tamsel/platform/runtime-config'
import {
  AiTokenApi,
  ChatApi,
  type ChatStreamCallbacks,
  type ChatStreamFrame,
  isSupportedChatProvider,
  resolveChatTokenPrice,
  toBearerHeader,
} from '.'

const backend = useStandIn()

const CONVERSATION = 51006
const MESSAGE = {
  conversationId: CONVERSATION,
  content: '你好',
  attachmentUrls: [],
  useContext: true,
  useSearch: false,
}

const textOf = (frames: ChatStreamFrame[]) => frames.map(({ data }) => data?.receive?.content ?? '').join('')

/** Sends, and tells what the callbacks heard and how it ended. */
async function send(onChunk?: ChatStreamCallbacks['onChunk']) {
  const frames: ChatStreamFrame[] = []
  const endings: unknown[] = []
  const failure = await ChatApi.sendChatMessageStream(MESSAGE, {
    onChunk(frame) {
      frames.push(frame)
      onChunk?.(frame)
    },
    onError: error => endings.push(error),
    onComplete: () => endings.push('complete'),
  }).then(
    () => undefined,
    (error: Error) => error,
  )
  expect(endings).toEqual([failure ?? 'complete'])
  return { frames, failure: failure?.message }
}

describe('the stream', () => {
  async function nextReply(kind?: string) {
    await backend.signIn()
    await backend.control('nextChatReply', { kind, thinkMs: 0, pauseMs: 0 })
  }

  function answering(chunks: string[], status = 200, ending: 'closed' | 'cut' | 'open' = 'closed') {
    const waiting = [...chunks]
    vi.stubGlobal('fetch', async (_url: string, { signal }: RequestInit) => {
      const body = new ReadableStream({
        pull(stream) {
          const chunk = waiting.shift()
          const breakOff = () => stream.error(new TypeError('network error'))
          if (chunk) stream.enqueue(new TextEncoder().encode(chunk))
          else if (ending === 'closed') stream.close()
          else if (ending === 'cut') breakOff()
          else signal?.addEventListener('abort', breakOff)
        },
      })
      return new Response(body, { status })
    })
  }

  test('a reply cut inside its characters arrives as it is stored, and is paid for', async () => {
    await nextReply('split')
    const before = await backend.control<number>('aiTokens')
    const { frames } = await send()

    const stored = (await ChatApi.getChatMessageList(CONVERSATION)).at(-1)
    expect(stored).toMatchObject({ id: frames[0]?.data?.receive?.id, content: textOf(frames) })
    expect(stored?.content).toContain('你好！')
    expect(await backend.control('aiTokens')).toBeLessThan(before)
    const [call] = await backend.calls('/ai/chat/message/send-stream')
    expect(call?.headers).toMatchObject({ accept: 'text/event-stream', 'tenant-id': '1' })
    expect(call?.headers).not.toHaveProperty('terminal')
  })

  test.each([
    ['refused', '内容安全校验未通过', false],
    ['cut', '网络错误，请检查网络连接', true],
  ])('a %s reply fails with %j', async (kind, words, hasFrames) => {
    await nextReply(kind)
    const { frames, failure } = await send()
    expect([failure, frames.length > 0]).toEqual([words, hasFrames])
  })

  test('a caller ends the stream by throwing, and hears nothing more', async () => {
    answering(['data: {"code":7}\n\ndata: {"code":0}\n\n', 'data: {"code":0}\n\n'])
    const outcome = await send(() => {
      throw new Error('够了')
    })
    expect(outcome).toEqual({ frames: [{ code: 7 }], failure: '够了' })
  })

  test.each([
    ['two events in a chunk', ['data: {"msg":"甲"}\n\ndata:{"msg":"乙"}\n\n']],
    ['an event over three chunks', ['data: {"ms', 'g":"甲"}\r\n', '\r\ndata: {"msg":"乙"}\r\n\r\n']],
    [
      'two data lines, and a last event left open',
      ['id: 1\ndata: {"msg":\ndata: "甲"}\n\n: ping\n\ndata: {"msg":"乙"}'],
    ],
    [
      'events that are no frames',
      ['data: {"msg":"甲"}\n\ndata: {oops\n\ndata:\n\ndata:[DONE]\n\ndata: {"msg":"乙"}\n\n'],
    ],
  ])('%s', async (_, chunks) => {
    answering(chunks)
    expect(await send()).toEqual({ frames: [{ msg: '甲' }, { msg: '乙' }], failure: undefined })
  })

  test.each(['cut', 'open'] as const)(
    'a reply is whole with its end marker, though the line is then %s',
    async ending => {
      answering(['data: {"msg":"甲"}\n\ndata: [DONE]\n\n', 'data: {"msg":"乙"}\n\n'], 200, ending)
      expect(await send()).toEqual({ frames: [{ msg: '甲' }, { msg: '乙' }], failure: undefined })
    },
  )

  test.each([
    ['{"code":0,"msg":"甲"}', 200, 1, undefined],
    ['{"code":500,"message":"忙"}', 200, 0, '忙'],
    ['{"code":500}', 200, 0, '聊天请求失败'],
    ['data: {}\n\n', 401, 1, '请先登录'],
    ['<h1>Bad Gateway</h1>', 502, 0, '聊天请求失败'],
  ])('%j with status %i gives %i frames and the failure %j', async (body, status, frameCount, words) => {
    answering([body], status)
    const { frames, failure } = await send()
    expect([frames.length, failure]).toEqual([frameCount, words])
  })
})

describe('the requests', () => {
  test('chat stays on the host of the build and never fails over, while tokens follow the active base', async () => {
    await refreshRuntimeDomains()
    await backend.signIn()
    await backend.fail('/ai/chat/model/simple-list')
    await expect(ChatApi.getChatModelSimpleList()).rejects.toThrow('请求失败')
    await backend.fail('/ai/token/summary')
    await AiTokenApi.getAiTokenSummary()
    await ChatApi.getChatConversationList()

    const calls = (await backend.calls()).filter(({ path }) => path.startsWith('/ai/'))
    expect(calls.map(({ host }) => host.split('.')[0])).toEqual(['api', 'api', 'api2', 'api'])
  })

  test('an old token is refreshed, and a refusal is told and thrown', async () => {
    await backend.signIn()
    await backend.expireTokens()
    await ChatApi.deleteChatConversation(CONVERSATION)
    await expect(ChatApi.getChatMessageList(CONVERSATION)).rejects.toThrow('对话不存在')
    expect(backend.toast()).toBe('对话不存在')
  })

  test('an exchange takes compute once for one request id, and no more than there is', async () => {
    await backend.signIn(10002)
    await granted(AiTokenApi.exchangeAiToken({ computeAmount: 1.1, requestId: 1 }))
    await granted(AiTokenApi.exchangeAiToken({ computeAmount: 1.1, requestId: 1 }))
    expect(await AiTokenApi.exchangeAiToken({ computeAmount: 50, requestId: 2 })).toMatchObject({ msg: '可用算力不足' })
    expect(await granted(AiTokenApi.getAiTokenSummary())).toMatchObject({ tokenBalance: 26100, computeBalance: 45.4 })
  })
})

test.each([
  [{ inputComputePerMillion: 2, outputComputePerMillion: 8, model: 'qwen-turbo' }, [2, 8, 'backend']],
  [{ inputComputePerMillion: 2, inputPricePerMillion: 0.07, outputPricePerMillion: 0.6 }, [0.35, 3, 'backend-cost']],
  [{ inputComputePerMillion: 2, outputComputePerMillion: 0, model: 'QWEN-TURBO ' }, [1.5, 3, 'ucloud-fallback']],
  [{ model: 'constructor' }, null],
])('%j costs %j', (model, expected) => {
  const price = resolveChatTokenPrice(model)
  expect(price && [price.input, price.output, price.source]).toEqual(expected)
})

test.each([
  [{ platform: 'UCLOUD' }, true],
  [{ platform: 'Gateway', platformName: 'AstraFlow 平台' }, true],
  [{}, false],
])('%j is supported: %s', (model, isSupported) => expect(isSupportedChatProvider(model)).toBe(isSupported))

test.each([
  ['bearer  abc ', 'Bearer abc'],
  ['Bearer ', ''],
  [undefined, ''],
])('the token %j is sent as %j', (token, header) => expect(toBearerHeader(token)).toBe(header))
