import { describe, expect, it } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { Refusal } from '@/tamsel/request'
import { ThirdPartyApi } from '.'
import type { submitters } from './submitters'

const backend = useStandIn()

/**
 * Ties the member names in both tables to the real submitters, so a renamed one fails the type
 * check.
 */
type Member = keyof typeof submitters

describe('the submitters', () => {
  it.each<[Member, Record<string, unknown>, string]>([
    ['generateImage', { prompt: '  ' }, '请输入提示词'],
    ['generateVideo', { prompt: '海', model: 'sora2-real', imageUrls: ['a.png'] }, '真人视频创作必须提供图片'],
    ['generateHeadTailVideo', { image1: 'a.png' }, '请上传首尾两张参考图'],
    ['xhsOneclickGenerate', { images: ['', ''] }, '请上传商品图'],
    ['generateDigitalHuman', { audio: 'a.mp3' }, '请选择数字形象'],
    [
      'generateDigitalHuman',
      { image: 'a.png', driveMode: 'text', prompt: '字'.repeat(1001) },
      '口播文案不能超过1000字',
    ],
    [
      'generateDigitalHuman',
      { image: 'a.png', driveMode: 'text', prompt: '好', voiceSelect: '11' },
      '请上传或生成音频',
    ],
  ])('%s refuses %j', async (member, form, text) => {
    await expect(ThirdPartyApi[member](form)).rejects.toThrow(text)
    // The toast repeats the error's words, and the empty call list proves that the form was
    // refused before a request.
    expect([backend.toast(), await backend.calls()]).toEqual([text, []])
  })

  // Defaults and limits: a count of "abc" becomes 1 and 25 becomes 10, while an empty `imageUrls`
  // stays empty although `image` is set.
  it.each<[Member, Record<string, unknown>, object]>([
    [
      'generateImage',
      { prompt: ' 海 ', imageCount: 'abc' },
      { prompt: '海', model: 'gpt-image2', imageCount: 1, n: 1 },
    ],
    ['generateImage', { prompt: '海', n: 25 }, { imageCount: 10, n: 10 }],
    [
      'generateVideo',
      { prompt: '海', image: 'a', imageUrls: [] },
      { image: 'a', imageUrls: [], fieldValue: 'portrait-hd' },
    ],
    ['generateVideo', { prompt: '海', imageUrls: ['', 'b'], video: 'v' }, { image: 'b', videoUrls: ['v'] }],
    ['generateDigitalHuman', { image: 'a', driveMode: 'text', prompt: '好' }, { voiceSelect: 1, aspectRatio: '3:4' }],
  ])('%s sends %j', async (member, form, body) => {
    await backend.signIn()
    await ThirdPartyApi[member](form)
    // Looks at the last call alone, and `toMatchObject` ignores body fields that the row doesn't
    // name.
    expect((await backend.calls()).at(-1)?.body).toMatchObject(body)
  })
})

// An ideograph straight after a short link voids it, whereas closing brackets after a site link
// are cut off.
it.each([
  ['看看 https://notelink.example/o/Ab12 复制后打开', 'https://notelink.example/o/Ab12'],
  ['https://notelink.example/o/Ab12复制', ''],
  ['（https://www.notes.example/explore/6f?x=1）。', 'https://www.notes.example/explore/6f?x=1'],
  ['https://notes.example/a http://NOTELINK.example/o/z', 'http://NOTELINK.example/o/z'],
  ['https://notes-example/explore/1', ''],
])('finds the note in %s', (text, link) => expect(ThirdPartyApi.extractFirstHttpUrl(text)).toBe(link))

it('takes code 200 for success, except in the older reads', async () => {
  const answer = { code: 200, msg: '成功', data: { id: 1 } }
  for (const path of ['/ai/order/get-by-task-id', '/ai/order/get']) await backend.fail(path, { answer })
  await expect(ThirdPartyApi.getResult({ taskId: 't' })).resolves.toEqual({ id: 1 })
  await expect(ThirdPartyApi.getGenerateDetail(1)).rejects.toThrow('获取作品详情失败')
})

// The steps build on each other: signed out first, then signed in, then with the host offline.
it('tells a lost line, a missing login and a missing work apart', async () => {
  await expect(ThirdPartyApi.getPosterTaskAiHandoffContext({ handoffToken: 'x' })).rejects.toMatchObject({ code: 401 })
  await expect(ThirdPartyApi.getGenerateDetail(1)).rejects.not.toBeInstanceOf(Refusal)
  expect(backend.toast()).toBeUndefined()
  await backend.signIn()
  await expect(ThirdPartyApi.getGenerateDetail(1)).rejects.toBeInstanceOf(Refusal)
  await backend.setHostOnline('api.voltara.example', false)
  await expect(ThirdPartyApi.getGenerateList()).rejects.toThrow('网络错误，请检查网络连接')
})
