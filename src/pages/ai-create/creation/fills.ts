// What fills the form over its defaults: the address, a product of the WeChat shop, and a draft, which is a finished
// work or a template.
import { holdsAny } from '@/biz/studio/words'
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import type { CreationDraft, CreationEntry } from './entry'
import type { CreationFeature } from './feature-config'
import { type CreationForm, clampImageCount, readsAsTrue, STYLE_LISTS, VOICE_PARAMETERS } from './form'
import { presentModelCode, textsOf, withSeconds } from './model-options'
import { decodeRepeated, mergeUrlLists } from './query-text'
import type { CreationRules } from './rules'

/**
 * Spreading false or an empty string adds no key, so a value that is absent, or a variant that is
 * not offered, leaves the form's default alone.
 */
export function queryFill({ query, hasField, variants }: CreationRules): Partial<CreationForm> {
  const variant = decodeRepeated(query.variant)
  // A link serves as the prompt only when the address has no prompt of its own.
  const prompt = decodeRepeated(query.prompt || query.link)
  return {
    ...(hasField('variant') && variants.some(({ value }) => value === variant) && { variant }),
    ...(hasField('prompt') && prompt && { prompt }),
  }
}

/**
 * The caller makes sure there is a title. The promotion link itself is not written into the text;
 * its presence only adds the request to keep a purchase lead at the end.
 */
function productPrompt({ query, currentFeature }: CreationRules) {
  const opening = `帮我为商品「${decodeRepeated(query.title)}」`
  const point = query.sellingPoint ? `，卖点：${decodeRepeated(query.sellingPoint)}` : ''
  const link = query.promotionLink ? '，文案末尾保留购买/推广引导' : ''
  return currentFeature === 'video'
    ? `${opening}生成一条带货短视频文案${point}，有节奏感，结尾引导下单${link}`
    : `${opening}生成一组种草贴图素材${point}，突出使用场景，适合发贴图号/朋友圈/小红书带货${link}`
}

export function shopProductFill(rules: CreationRules): Partial<CreationForm> {
  const { query, hasField } = rules
  if (!rules.isShopProductEntry) return {}
  // The order matters: the first picture of the merged list becomes the single image, and the list
  // is cut from its end when it exceeds maxImages.
  const pictures = mergeUrlLists(query.images, query.imageUrls, query.coverImage, query.image)
  return {
    ...(hasField('prompt') && query.title && { prompt: productPrompt(rules) }),
    ...(hasField('images') && { images: pictures.slice(0, rules.maxImages) }),
    ...(hasField('image') && { image: pictures[0] ?? '' }),
  }
}

/** The draft with its template's inputs, when it is meant for this page. */
export function fittingDraft({ query, currentFeature }: CreationEntry, handed: CreationDraft) {
  // A page opened for a template takes only that template's draft. Without a templateId in the
  // address, this check lets every draft through.
  if (query.templateId && textOf(handed.templateId) !== query.templateId) return undefined
  // Preset inputs overwrite fields of the same name, including feature, so the check below has to
  // come after the merge. A draft that names no feature fits any page.
  const draft: CreationDraft = { ...handed, ...fieldsOf(handed.presetInputs) }
  return !draft.feature || draft.feature === currentFeature ? draft : undefined
}

export function draftModelKey({ availableModels }: CreationFeature, draft: CreationDraft) {
  const wanted = presentModelCode(draft.model || draft.modelType || draft.capabilityCode)
  // The draft may hold a model's code, key or name, and the answer is always the option's key. An
  // empty wanted value is refused first, or it would match an option whose name is empty. With no
  // match the result is undefined.
  return availableModels.find(({ modelType, key, name }) => wanted && [modelType, key, name].includes(wanted))?.key
}

function variantOf(draft: CreationDraft) {
  const signs = `${textOf(draft.variant)} ${textOf(draft.model)}`
  // Rewriting is tested first, so a draft that mentions both words becomes xhsRewrite. A draft
  // with neither keeps its own variant, which draftFill then checks against the offered ones.
  if (holdsAny(signs, ['rewrite', '改写'])) return 'xhsRewrite'
  return holdsAny(signs, ['generate', '生成']) ? 'xhsGenerate' : draft.variant
}

/** Some tools say "720p", and some "720". */
const linesOf = (resolution: unknown) => textOf(resolution).toLowerCase().replace(/p$/, '')

/** Only for the fields that the feature has, and only values that it offers. */
export function draftFill(rules: CreationRules, draft: CreationDraft): Partial<CreationForm> {
  const images = textsOf(draft.images)
  const image = textOf(draft.image) || images[0]
  // Compares as text and returns the option's text, not the draft's value, so a numeric option 2
  // matches "2" and comes back as "2". The result is undefined when nothing matches.
  const offered = (options: unknown[], value: unknown) => options.map(textOf).find(option => option === textOf(value))
  // Clamped before the lookup, so a count beyond the clamp's range is judged by its clamped value,
  // which must still be on offer.
  const count = offered(rules.imageCountOptions, clampImageCount(draft.imageCount || draft.n))
  const motionModes = rules.config.motionModeOptions?.map(({ value }) => value) ?? []
  const voice = VOICE_PARAMETERS.map(({ field }) => [field, { [field]: textOf(draft[field]) || undefined }])
  // The form keeps these texts in one object, so a fill replaces them together. That is why a text
  // missing from the draft brings its default along, and why every key below points to the same
  // complete object.
  const texts = rules.textFields.map(({ key, defaultValue }) => [key, textOf(draft[key]) || defaultValue])
  const dynamicTextInputs = Object.fromEntries(texts)
  const styles = STYLE_LISTS.map(({ field, options }) => [field, offered([...options.keys()], draft[field])])

  // Each key is a field the feature may have, and each value the form entries it fills. The two
  // names can differ: mask fills maskUrl, videoFile fills video, and image also clears
  // imageLocalPath, so that no path from an earlier picture remains. For resolution the option's
  // spelling is kept: a draft's "720" against the option "720p" fills "720p".
  const byField: Record<string, Partial<CreationForm>> = {
    prompt: { prompt: String(draft.prompt ?? '') || undefined },
    text: { text: String(draft.text ?? '') || undefined },
    voiceId: { voiceId: offered(rules.voiceIdOptions, draft.voiceId) },
    emotion: { emotion: offered(rules.emotionOptions, draft.emotion) },
    ...Object.fromEntries([...voice, ...texts.map(([key]) => [key, { dynamicTextInputs }])]),
    images: { images: images.slice(0, rules.maxImages) },
    image: { image, imageLocalPath: '' },
    mask: { maskUrl: textOf(draft.maskUrl || draft.mask_url || draft.mask || draft.maskImageUrl) },
    videoFile: { video: textOf(draft.video) || undefined },
    audio: { audio: textOf(draft.audio) || undefined },
    aspectRatio: { aspectRatio: offered(rules.aspectRatioOptions, draft.aspectRatio) },
    duration: { duration: offered(rules.durationOptions, withSeconds(draft.duration)) },
    resolution: { resolution: rules.resolutionOptions.find(option => linesOf(option) === linesOf(draft.resolution)) },
    imageCount: { imageCount: count ? Number(count) : undefined },
    generateCopywriting: {
      generateCopywriting: readsAsTrue(draft.generateCopywriting ?? draft.generate_copywriting ?? draft.copywriting),
    },
    motionMode: { motionMode: offered(motionModes, draft.motionMode || draft.fieldValue) },
    variant: { variant: rules.variants.find(({ value }) => value === variantOf(draft))?.value },
    styleSelects: Object.fromEntries(styles),
  }
  // Filtering goes by the feature's field, not by the form's entry: without videoFile, a draft's
  // video is left out even if it is present.
  const fills = Object.entries(byField).flatMap(([field, fill]) => (rules.hasField(field) ? Object.entries(fill) : []))
  // Undefined means the draft has nothing usable, and dropping it keeps the default. An empty
  // string, an empty list or false is a value and does overwrite, so a draft with an empty list of
  // images empties the form's images.
  return Object.fromEntries(fills.filter(([, value]) => value !== undefined))
}
