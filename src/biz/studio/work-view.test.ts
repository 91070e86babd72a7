/*
 * Checks what a raw order looks like once it is normalized, from model names and progress to
 * amounts and results, and then the materials made from such views. The tables compare just the
 * fields they name, so other fields of a view may change without failing them.
 */
import { expect, test } from 'vitest'
import type { AiOrder } from './api'
import { worksToAssets } from './assets'
import { workErrorText } from './work-error'
import { aiModelLabel, formatWorkTime } from './work-labels'
import { normalizeAiWork } from './work-view'

/**
 * The capitals in the role test that case is ignored. Its picture and its `content` must stay out
 * of the work's own pictures and text.
 */
const QR = { role: 'XHS_PUBLISH_QRCODE', url: 'qr.png', page_url: 'page', content: '扫码' }

// A prefix before the slash falls away, but 'acme/' has nothing after it and stays whole.
test.each([
  ['xskill-ark-seedance-2', 'Seedance 2.0'],
  ['xskill-super-seed2-lite', 'Super Seed2 Lite'],
  ['acme/GPT-Image2', '生图/改图'],
  ['spark/painter', 'painter'],
  ['小云雀 画师', 'AI视频模型'],
  ['acme/', 'acme/'],
  [undefined, ''],
])('the model %s reads %j', (model, label) => expect(aiModelLabel(model)).toBe(label))

// Several rows pin down precedence: a `computeAmount` of 0 beats a price of 5, an empty
// `promptImages` beats `images`, and a `videoUrl` does not show while the work is still
// processing.
test.each<[AiOrder, object]>([
  [{ featureTitle: '视频', featureKey: '数字人视频' }, { featureTitle: '数字人视频' }],
  [{ model: 'ai-watermark-remove' }, { featureTitle: 'AI去水印' }],
  [{ type: 'text' }, { featureTitle: '文案创作', displayType: '文案' }],
  [{ status: 'failed' }, { errMsg: '', progressText: '生成失败' }],
  [{ status: 'failed', errMsg: 'content_policy_violation: x' }, { errMsg: '内容安全校验未通过' }],
  [
    { status: 'processing', progress: 37.6, providerStatus: 'IN_PROGRESS' },
    { progress: 38, progressText: '正在生成，请稍候' },
  ],
  [{ status: 'processing', data: { progress: 140 } }, { progress: 100 }],
  [
    { status: 'processing', progress: null, videoUrl: 'a.mp4' },
    { progress: 8, resultVideo: '' },
  ],
  [{ status: 'paused' }, { progress: 0, statusMeta: { label: 'paused', className: 'pending' } }],
  [
    { aspectRatio: 'auto', resolution: '2k', duration: '10S', fieldValue: 'Square' },
    { configTags: ['2K', '10秒', '方形'] },
  ],
  [
    { id: 12, computeAmount: 0, price: 5 },
    { orderNoText: 'ai_order_12', amountText: '0.00' },
  ],
  [{ finalAmount: 8, preDeductAmount: 12.5 }, { amountText: '8.00' }],
  [
    { promptImages: [], images: ['a.png'] },
    { promptImages: [], previewImage: '' },
  ],
  [
    { status: 'completed', results: [QR, { type: 'video', url: 'v' }, { url: 'a' }, { url: 'a' }, { text: '文' }] },
    { resultImages: ['a'], resultVideo: 'v', resultText: '文', xhsPublishResult: { pageUrl: 'page' } },
  ],
])('%j is shown with %j', (order, shown) => expect(normalizeAiWork(order)).toMatchObject(shown))

test('an error line takes the error fields of a record, and survives one that holds itself', () => {
  // The two blanks are deliberate: the expected line has just one.
  const circular: Record<string, unknown> = { note: '小云雀  忙' }
  circular.self = circular
  // `trace` is absent from the expected line, since it is not among the error fields.
  expect(workErrorText({ code: 500, trace: 'x', msg: 'busy' })).toBe('500；busy')
  expect(workErrorText(circular)).toBe('AI 忙')
})

test('a time is read from seconds, milliseconds or text', () => {
  // Months count from 0 in `Date`, so 4 is May, while the list form below writes it as 5.
  const time = new Date(2024, 4, 1, 9, 5).getTime()
  // The last text ends in Z; outside UTC it gives 09:05 only if its digits are taken without
  // conversion.
  for (const given of [time, String(time / 1000), [2024, 5, 1, 9, 5], '2024-05-01T09:05:30Z'])
    expect(formatWorkTime(given)).toBe('2024-05-01 09:05')
  // 1e20 is finite but beyond the range of `Date`, so a check for finite numbers alone would not
  // catch it.
  for (const given of [0, '', 1e20, Number.POSITIVE_INFINITY]) expect(formatWorkTime(given)).toBe('-')
})

test('a completed work yields each of its results as a material, and a failed one none', () => {
  const results = [{ text: '文' }, { fileType: 'audio', fileUrl: 'voice' }]
  // 'voice' has no file ending, so its `fileType` alone makes it a sound. The text entry has no
  // address and must not add a third picture.
  const made = { id: 7, featureTitle: '海报', resultImages: ['a', 'b'], videoUrl: 'v.mp4', results }
  const assets = worksToAssets(['completed', 'failed'].map(status => normalizeAiWork({ ...made, status })))
  expect(assets.map(({ id, assetName, mediaUrl }) => [id, assetName, mediaUrl])).toEqual([
    ['order-7-image-0', '海报 1', 'a'],
    ['order-7-image-1', '海报 2', 'b'],
    ['order-7-video', '海报', 'v.mp4'],
    ['order-7-audio-0', '海报', 'voice'],
    ['order-7-text', '海报', ''],
  ])
})
