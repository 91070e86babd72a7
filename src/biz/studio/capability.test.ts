/*
 * Checks the pure helpers that describe a capability, fill its inputs, label its model and price,
 * and rebuild a draft from a finished work. The tests work on literal values and share no state,
 * so a row can be added or removed by itself.
 */
import { expect, it } from 'vitest'
import { buildCapabilityInputs } from './capability-inputs'
import { normalizeCapabilityFields, resolveGenerateMethod, resolveOutputType } from './capability-kind'
import { cleanModelDisplayName } from './model-name'
import { buildComputePriceLabel, formatPriceText } from './price'
import { normalizePromptLibrary } from './prompt-presets'
import { buildRegenerateDraft } from './regenerate'

it.each([
  [{}, 'image', 'generateImage'],
  [{ name: 'TVC广告' }, 'video', 'generateVideo'],
  [{ type: 'digital' }, 'digital', 'generateImage'],
  [{ modelType: 'wan-text-to-video' }, 'video', 'generateVideo'],
  [{ createMode: '动作模仿', type: 'image' }, 'motion', 'generateVideo'],
  [{ code: 'ai-watermark-remove', type: 'image' }, 'image', 'generateImage'],
  [{ code: 'video-graphic-parse' }, 'text', 'watermarkRemove'],
])('%j makes %s with %s', (capability, type, method) => {
  // The expected type is also the argument for the method, so a wrong output type does not spoil
  // the second result.
  expect([resolveOutputType(capability), resolveGenerateMethod(capability, type)]).toEqual([type, method])
})

it('knows a field under all its spellings, and gives a capability without fields those of its output', () => {
  expect(normalizeCapabilityFields(['maskUrl', 'prompt', 'mask'])).toEqual(['mask', 'prompt'])
  expect(normalizeCapabilityFields([], 'audio')).toEqual(['audio', 'prompt'])
})

// The last two rows expect an empty name, as nothing fit to show remains of them.
it.each([
  ['RunningHub 官方文生图', '官方文生图'],
  ['fal-ai/nano-banana2', '生图/改图'],
  ['Tavrin · falcon', '· falcon'],
  ['sku 17', ''],
  ['模型 202609081234', ''],
])('shows the model %s as "%s"', (raw, shown) => expect(cleanModelDisplayName(raw)).toBe(shown))

it('reads presets from lines, JSON and records, each prompt once', () => {
  // The two sources are numbered through as one list. The second 'a' uses up 3, so '海' gets 4; the
  // record without content and the bare 7 yield no preset.
  const presets = normalizePromptLibrary('a；b\nc;a', '{"list":[{"name":"海","content":" d "},{"title":"空"},7]}')
  expect(presets.map(({ id, title }) => `${id} ${title}`)).toEqual(['0-a a', '1-b b', '2-c c', '4-d 海'])
})

it('sends the listed inputs under every name, and nothing else', () => {
  // `resolution` and `audio` are filled but not listed below, so they must be absent from the
  // result.
  const form = { prompt: '海', video: 'v', duration: '10s', generateCopywriting: false, resolution: '2k', audio: 'a' }
  const fields = ['videoFile', 'duration', 'generateCopywriting', 'headline', 'blank']
  // 'blank' is listed but empty and 'other' is filled but not listed; both drop out.
  expect(
    buildCapabilityInputs({ ...form, fields, dynamicTextInputs: { headline: '春', blank: '', other: 'x' } }),
  ).toEqual({
    ...{ video: 'v', videoFile: 'v', videoUrl: 'v', videos: ['v'], videoUrls: ['v'] },
    ...{ duration: '10', seconds: '10', generateCopywriting: false, generate_copywriting: 0, headline: '春' },
  })
  // Without `fields` the prompt doubles as `text`, and the copywriting flag goes out as 0, because
  // 0 counts as given.
  expect(buildCapabilityInputs({ prompt: '海' })).toEqual({ prompt: '海', text: '海', generate_copywriting: 0 })
})

it('labels only a price in compute', () => {
  // The second estimate has no amount and the third is not in compute, so both labels are empty.
  const texts = [{ assetType: 'COMPUTE', computeAmount: '12.5', amount: 1 }, { assetType: 'COMPUTE' }, { amount: 3 }]
  expect(texts.map(estimate => buildComputePriceLabel(estimate).originalText)).toEqual(['12.50算力', '', ''])
  // A tiny positive price shows as 0.01 rather than as free, and a negative one as a dash.
  expect([0.004, 0, -1].map(formatPriceText)).toEqual(['0.01', '0.00', '-'])
})

// `toMatchObject` compares only the fields named here. In the outfit row the person comes before
// the clothing, whatever their order in the JSON, and index 0 becomes '0'. In the last row `n`
// from `requestBody` beats the one from `inputs`, which still supplies the ratio.
it.each([
  [{ model: 'xhs-oneclick', type: 'text' }, { feature: 'xhsOneclick' }],
  [{ model: 'x', displayType: '文案' }, { feature: 'watermarkRemove' }],
  [{ model: 'x', type: 'image', prompt: '做张梗图' }, { feature: 'meme' }],
  [
    { model: 'outfit-compose', imageUrl: 'x', inputParams: '{"clothingImage":"c","personImage":"p","actionIndex":0}' },
    { feature: 'outfitCompose', images: ['p', 'c'], actionIndex: '0' },
  ],
  [
    { inputs: { n: 2, ratio: '1:1' }, requestBody: { n: 3 } },
    { feature: 'image', imageCount: 3, aspectRatio: '1:1' },
  ],
])('makes a draft of %j', (work, draft) => expect(buildRegenerateDraft(work)).toMatchObject(draft))
