import { expect, test } from 'vitest'
import { listedConversations } from './conversations'
import {
  chatAttachmentLimit,
  chatModelDisplayName,
  chatModelIdText,
  chatModelPriceText,
  chatVendorLabel,
  offeredModels,
  vendorGroups,
} from './models'
import { formatTokenCount, mostAiTokensFor } from './token-check'

test("supported models are offered: the recommended first, then by weight, then in the backend's order", () => {
  const models = [{}, { sort: 9 }, { platform: 'OpenAI', sort: 99 }, { recommended: 1, sort: 5 }, {}]
  const offered = offeredModels(models.map((fields, id) => ({ id, platform: 'AstraFlow', ...fields })))
  expect(offered.map(({ id }) => id)).toEqual([3, 1, 0, 4])
})

test.each([
  [{ model: 'Qwen/Qwen2.5-72B' }, 'Qwen'],
  [{ model: 'zai-org/glm-4.6v' }, '智谱 GLM'],
  [{ model: 'abc-def-model' }, 'Abc'],
  [{ model: 'foo-bar-2/x' }, 'Foo Bar-2'],
  [{ name: 'doubao pro' }, '豆包'],
  [{}, 'Other'],
])('%o is of the vendor %s', (model, label) => {
  expect(chatVendorLabel({ id: 1, ...model })).toBe(label)
})

test.each([
  [{ inputAiTokenPerMillion: 0.004, outputAiTokenPerMillion: 2 }, '0.01', '2.00'],
  [{ inputAiTokenPerMillion: 5, inputPricePerMillion: 0.3, outputPricePerMillion: 0.6 }, '1500.00', '3000.00'],
  [{}, '待配置', '待配置'],
])('%o costs %s and %s', (model, input, output) => {
  expect(chatModelPriceText({ id: 1, ...model })).toMatchObject({ input, output })
})

test.each([
  [{ supportImageAttachment: '1', maxImageAttachments: 2 }, 2],
  [{ supportImageAttachment: true, maxImageAttachments: 0 }, 4],
  [{ supportImageAttachment: 'false', maxImageAttachments: 2 }, 0],
])('%o takes %i pictures', (model, limit) => {
  expect(chatAttachmentLimit({ id: 1, ...model })).toBe(limit)
})

test('vendors stand in the order of their first model', () => {
  const groups = vendorGroups(['qwen-a', 'baidu/b', 'qwen-c'].map((model, id) => ({ id, model })))
  expect(groups).toMatchObject([
    { platformName: 'Qwen', models: [{ id: 0 }, { id: 2 }] },
    { platformName: '百度文心', models: [{ id: 1 }] },
  ])
})

test.each([
  [{ display_name: ' 深度思考 ', name: 'x', model: 'lab/think-2' }, '深度思考', 'think-2'],
  [{ name: '123456789012' }, '123456789012', ''],
  [{ model: 'lab/think-2' }, 'think-2', ''],
])('%o is named %s', (fields, name, idText) => {
  const model = { id: 1, ...fields }
  expect([chatModelDisplayName(model), chatModelIdText(model)]).toEqual([name, idText])
})

test('conversations stand the newest first, without those whose title begins as a test', () => {
  const listed = listedConversations([{ id: '9' }, { id: 11, title: '流式调试 2' }, { id: 10, title: '关于流式调试' }])
  expect(listed.map(({ id }) => id)).toEqual([10, '9'])
})

test.each([
  [undefined, '0'],
  [12.6, '13'],
  [9999.6, '10000'],
  [10_000, '1万'],
  [25_000, '2.5万'],
  [99_999, '10万'],
])('%s tokens read %s', (count, text) => {
  expect(formatTokenCount(count)).toBe(text)
})

test.each([
  ['你好', 4096, 2, 8, 33],
  ['你好', 0, 2, 8, 33],
  ['字'.repeat(30), 9990, 0.7, 0.7, 7],
])('%s with a reply of up to %i tokens, at %d and %d, needs %i', (text, maxTokens, input, output, needed) => {
  expect(mostAiTokensFor(text, maxTokens, { input, output, source: 'backend' })).toBe(needed)
})
