/*
 * Pins down the rules of the creation form with small tables of input and expected result. Most
 * cases go through rulesOf, which describes a feature and derives its rules, and then hand these
 * to the function under test: defaults, draft filling, validation, cost rows or presets. The
 * others call plain helpers for addresses, picture lists, masks and order numbers directly. No
 * backend is involved and the cases share no state, so they can run in any order.
 */
import { describe, expect, it } from 'vitest'
import type { AiCapability } from '@/biz/studio/api'
import { costRows } from './cost-rows'
import { detailQueries, featureOf, settleQuery } from './entry'
import { describeFeature } from './feature-config'
import { draftFill } from './fills'
import { type CreationForm, newCreationForm, variantChange } from './form'
import { maskFrame, maskOf, maskStageHeight } from './mask'
import { addImages, removeImage } from './media-lists'
import { promptLibraryOf } from './prompt-library'
import type { CreationQuery } from './query-text'
import { creationRules } from './rules'
import { orderIdsOf } from './task-orders'
import { validateCreationForm } from './validate'

/**
 * No model or variant is passed on, so the rules are those of the first model and the first
 * variant.
 */
const rulesOf = (currentFeature: string, capability?: AiCapability, query: CreationQuery = {}) =>
  creationRules(describeFeature({ currentFeature, capability, query }))

const configured = (inputConfig: Record<string, unknown>) => rulesOf('own', { code: 'own', inputConfig })

describe('the address', () => {
  // The named feature doesn't always win: 'video' with the template 'dialogue-7' opens 'digital',
  // and 'image' with the code 'xhs-rewrite' opens the rewriting form.
  it.each<[CreationQuery, string]>([
    [{}, 'image'],
    [{ feature: 'digitalHumanVideo', capabilityCode: 'digital-human-dialogue' }, 'digital'],
    [{ feature: 'video', templateId: 'dialogue-7' }, 'digital'],
    [{ feature: 'image', capabilityCode: 'xhs-rewrite' }, 'xhsRewriteStandalone'],
    [{ feature: 'meme', remoteFeatureKey: 'copywriting' }, 'watermarkRemove'],
    [{ source: 'posterTask', taskType: 'VIDEO_ACCOUNT' }, 'video'],
  ])('%j opens %s', (query, feature) => expect(featureOf(settleQuery(query))).toBe(feature))

  it('does not take the general picture tool for a capability that it names by code', () => {
    expect(detailQueries({ feature: 'image', capabilityCode: 'c', modelType: 'c' }, 'c')).toEqual([
      { capabilityCode: 'c' },
    ])
  })
})

describe('the configuration', () => {
  it('offers the channels that are on, without the names of their providers', () => {
    // A route without a status counts as on, and so does 'Enabled', while status 1 counts as off.
    // Both texts of route 1 speak of the provider, so the capability's name and subtitle step in;
    // route 3 keeps the part of its name between the prefix and the webappId.
    const routes = [
      { id: 1, displayName: 'RunningHub AI App 1893', description: 'nodeId: 12' },
      { id: 2, status: 1 },
      { routeId: 3, status: 'Enabled', name: 'AI应用：精修; webappId = 77', remark: '更细腻' },
    ]
    const { availableModels } = rulesOf('own', { code: 'c', name: '修图', subtitle: '一键修图', routes })
    expect(availableModels.map(({ key, name, desc }) => [key, name, desc])).toEqual([
      ['route-1', '修图', '一键修图'],
      ['route-3', '精修', '更细腻'],
    ])
  })

  it('offers only the default channel for the one-click note', () => {
    const routes = [{ id: 1 }, { id: 2, defaultChannel: true }, { id: 3 }]
    // toMatchObject also compares the length of a list, so routes 1 and 3 must be gone.
    expect(rulesOf('xhsOneclick', { code: 'xhs-oneclick', routes }).availableModels).toMatchObject([{ routeId: 2 }])
  })

  it('lends the picture entry only to a picture capability', () => {
    expect(rulesOf('unknown', { code: 'nanoBanana2' })).toMatchObject({
      maxImages: 4,
      requestCapabilityCode: 'gpt-image2',
    })
    // Configuration that is not valid JSON must not throw; the form then asks for exactly one
    // picture.
    expect(rulesOf('unknown', { code: 'own', inputConfig: '{broken' })).toMatchObject({ maxImages: 1, minImages: 1 })
  })

  it('makes text fields only of safe keys that the feature lists', () => {
    // '__proto__' fails the key pattern, 'constructor' and 'prompt' are reserved, and 'unlisted'
    // is missing from fields. replaceRegion appears without being declared, because it is a known
    // key that fields lists, and known keys come first.
    const textFields = ['__proto__', 'constructor', 'prompt', 'slogan', 'unlisted'].map(key => ({ key }))
    const fields = ['__proto__', 'constructor', 'prompt', 'slogan', 'replaceRegion']
    expect(configured({ fields, textFields, replaceRegionRequired: 0, defaultSlogan: '春' }).textFields).toMatchObject([
      { key: 'replaceRegion', label: '被替换区域', required: false, maxLength: 100 },
      { key: 'slogan', label: 'slogan', required: true, maxLength: 2000, defaultValue: '春' },
    ])
  })

  it('gives each model its own presets, and those that name no model', () => {
    // A preset without modelKeys goes to both models; the one with the number 2 reaches the route
    // with id 2 alone.
    const promptLibrary = [{ prompt: '都行' }, { prompt: '只给二', modelKeys: [2] }]
    const { entries } = promptLibraryOf(
      rulesOf('own', { code: 'c', routes: [{ id: 1 }, { id: 2 }], inputConfig: { promptLibrary } }),
    )
    expect(entries.map(({ prompts }) => prompts.map(({ prompt }) => prompt))).toEqual([['都行'], ['都行', '只给二']])
  })

  it.each([
    [{ defaultImageCount: 12 }, 10],
    [{ defaultImageCount: 'abc' }, 1],
    [{ defaultImageCount: 3, imageCountOptions: [2, 4] }, 2],
  ])('%j starts at %i pictures', (config, count) => expect(newCreationForm(configured(config)).imageCount).toBe(count))
})

it('takes from a draft only what the feature offers', () => {
  // Values are brought into the feature's own spelling: '1080P' becomes '1080' and the number 15
  // becomes '15s'. The first of the images fills the single picture, whose local path is emptied
  // with it. Ratio, count and sound are left out.
  const draft = { resolution: '1080P', duration: 15, aspectRatio: '21:9', imageCount: 3, images: ['a'], audio: 'x' }
  expect(draftFill(rulesOf('actionTransfer'), draft)).toEqual({
    resolution: '1080',
    duration: '15s',
    image: 'a',
    imageLocalPath: '',
  })
})

// An empty text means that the form may be sent. The three 'digital' rows show the order of the
// checks: photo, then voice, then consent. In slots the position matters: xhsOneclick misses its
// first picture but can do without its second.
it.each<[string, Partial<CreationForm>, string]>([
  ['image', {}, '请输入提示词'],
  ['creative', { prompt: '海' }, '请至少上传1张参考图'],
  ['outfitCompose', { images: ['a', ''] }, '请上传上传人物图、上传参考图'],
  ['xhsOneclick', { images: ['', 'style'] }, '请上传上传参考图'],
  ['xhsOneclick', { images: ['product', ''] }, ''],
  ['womenswearVideo', { image: 'a' }, '请上传视频'],
  ['digital', {}, '请上传形象照片'],
  ['digital', { image: 'a' }, '请上传自己的声音'],
  ['digital', { image: 'a', audio: 'b' }, '请先阅读并勾选声音使用须知'],
  ['xhsRewriteStandalone', { prompt: '一篇笔记' }, '请粘贴有效的小红书链接'],
  ['video', { prompt: '海' }, ''],
])('checks %s with %j: "%s"', (feature, values, text) => {
  const rules = rulesOf(feature)
  expect(validateCreationForm(rules, { ...newCreationForm(rules), ...values })).toBe(text)
})

it("lets the former kind's own prompt go with it, and keeps the member's words", () => {
  const rules = rulesOf('creative')
  // The former kind's default prompt is recognised by its text, so it is cleared, while any other
  // text stays.
  const [former, next] = rules.variants
  const after = (prompt = '') => variantChange(rules, { ...newCreationForm(rules), prompt }, next?.value ?? '').prompt
  expect([after(former?.defaultPrompt), after('在海边')]).toEqual(['', '在海边'])
})

it('lists what is about to be paid for', () => {
  const rules = rulesOf('image')
  // The empty string is a free slot and must not be counted, hence one picture in the rows.
  const form = { ...newCreationForm(rules), resolution: '4k', imageCount: 3, images: ['a.png', ''] }
  expect(costRows(rules, form)).toEqual([
    ['生成模型', expect.any(String)],
    ['清晰度', '4k'],
    ['生成数量', '3张'],
    ['参考图片', '1张'],
  ])
})

it('leaves a hole in slots, and closes a free list up', () => {
  // Removing from slots keeps 'b' in its place and pads the list to three. When adding, 'c' takes
  // the hole in slots but follows 'b' in a free list; 'e' finds no room in either.
  const slots = { slotMode: true, maxImages: 3 }
  const free = { slotMode: false, maxImages: 3 }
  expect([slots, free].map(room => removeImage(room, ['a', 'b'], 0))).toEqual([['', 'b', ''], ['b']])
  expect([slots, free].map(room => addImages(room, ['', 'b'], ['c', 'd', 'e']).join())).toEqual(['c,b,d', 'b,c,d'])
})

it('cuts the mask to the picture inside the stage', () => {
  const portrait = { width: 1000, height: 2000 }
  // The figures fit a stage 690 wide: 900 / 1200 gives 517.5, rounded to 518; 2000 / 1000 would
  // give 1380 and is held at 820. A picture of unknown size gets a square.
  expect([portrait, { width: 1200, height: 900 }, { width: 0, height: 0 }].map(maskStageHeight)).toEqual([
    820, 518, 690,
  ])
  // At a height of 410 this picture is 205 wide, which leaves (345 - 205) / 2 = 70 on either side.
  expect(maskFrame(portrait, { width: 345, height: 410 })).toEqual({
    view: { x: 70, y: 0, width: 205, height: 410 },
    pixels: portrait,
  })
})

// The photo covers x from 70 to 275, and a brush of 30 reaches 15 to each side: a dot at 40 ends
// at 55, one at 60 ends at 75. The swipe has both ends outside, so checking the points alone would
// miss it.
it.each([
  ['a dot beside the photo', [40, 200], [40, 200], 0],
  ['a dot whose rim touches it', [60, 200], [60, 200], 1],
  ['a line down the margin', [20, 0], [40, 410], 0],
  ['a quick swipe from margin to margin', [0, 200], [345, 210], 1],
])('takes only what reaches the photo: %s', (_, from, to, count) => {
  const stroke = { brushSize: 30, points: [from, to].map(([x = 0, y = 0]) => ({ x, y })) }
  expect(maskOf([stroke], { width: 1000, height: 2000 }, { width: 345, height: 410 }).strokes).toHaveLength(count)
})

// A number beyond the safe integers stays text, as Number would change its last digits. A given
// taskId is kept; otherwise it is built from the order number.
it.each([
  ['ai_order_123', { aiOrderId: 123, taskId: 'ai_order_123' }],
  [{ orderId: 5 }, { aiOrderId: 5, taskId: 'ai_order_5' }],
  [
    { record: { id: '1234567890123456789' }, taskId: 't' },
    { aiOrderId: '1234567890123456789', taskId: 't' },
  ],
  [null, {}],
])('finds the order in %j', (answer, ids) => expect(orderIdsOf(answer)).toEqual(ids))
