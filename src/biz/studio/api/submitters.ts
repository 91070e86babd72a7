// The features that have an operation of their own. Everything else is ordered as a capability.

import { showToast } from '@/kit/messages'
import { clamp } from '@/tamsel/helper/number'
import { textOf } from '@/tamsel/helper/text'
import { extractFirstHttpUrl } from './note-link'
import { buildAiOrderSubmitter, isPresent, type OrderForm, postAiOrder } from './post-order'

/**
 * Also the first entry of `VIDEO_FIELD_MODELS`, so a form without a model gets a `fieldValue` too.
 */
const DEFAULT_VIDEO_MODEL = 'xskill-super-seed2-lite'
const REAL_PERSON_VIDEO_MODELS = ['text-video-real', 'sora2-real']
const VIDEO_FIELD_MODELS = [
  DEFAULT_VIDEO_MODEL,
  'xskill-ark-seedance-2',
  'text-video',
  'text-video-pro',
  'sora2',
  'sora2-pro',
  ...REAL_PERSON_VIDEO_MODELS,
]
/**
 * The `voiceSelect` value that stands for the user's own audio; the check and the body both depend
 * on it.
 */
const UPLOADED_VOICE = 11
/**
 * The refusal text in `digitalHumanFault` spells this number out, so change both together.
 */
const LONGEST_SCRIPT = 1000

const PROMPT = { key: 'prompt', message: '请输入提示词' }
const PRODUCT_PICTURE = { key: 'image', message: '请上传产品图片' }
const PICTURE = { key: 'image', message: '请上传图片' }
const PICTURE_URL = { ...PICTURE, key: 'imageUrl' }

/**
 * Blank entries go, and a value that isn't a list gives an empty one.
 */
const listed = (value: unknown): unknown[] => (Array.isArray(value) ? value.filter(Boolean) : [])
/**
 * Each key named ends up in the body, as an empty text where the form lacks it.
 */
const trimmed = (form: OrderForm, ...keys: string[]) => Object.fromEntries(keys.map(key => [key, textOf(form[key])]))
/**
 * Values aren't trimmed, and falsy ones, 0 and `false` included, become an empty text.
 */
const asGiven = (form: OrderForm, ...keys: string[]) => Object.fromEntries(keys.map(key => [key, form[key] || '']))
const owner = (form: OrderForm) => asGiven(form, 'userId', 'username')

function imageBody(form: OrderForm) {
  // `n` counts only when `imageCount` is null or undefined. Parsing "abc" gives NaN and so 1, 0
  // also becomes 1, and 25 is cut to 10.
  const count = clamp(Number.parseInt(String(form.imageCount ?? form.n), 10) || 1, 1, 10)
  return {
    model: form.model || 'gpt-image2',
    prompt: textOf(form.prompt),
    images: listed(form.images),
    aspectRatio: form.aspectRatio || '16:9',
    resolution: form.resolution || '1k',
    imageCount: count,
    n: count,
  }
}

/**
 * Shared by the check and the body, so that both judge the same model when the form names none.
 */
const videoModelOf = (form: OrderForm) => String(form.model || DEFAULT_VIDEO_MODEL)

function videoBody(form: OrderForm) {
  const model = videoModelOf(form)
  // A list wins even when empty: `image: 'a'` with `imageUrls: []` sends no list entries. Without
  // a list, the single picture becomes a list of one, or of none if blank.
  const imageUrls = listed(Array.isArray(form.imageUrls) ? form.imageUrls : [textOf(form.image)])
  const videoUrls = listed(Array.isArray(form.videoUrls) ? form.videoUrls : [textOf(form.video)])
  // Sound stays on unless the form says exactly `false`. `image` falls back to the first listed
  // picture, so `['', 'b']` gives "b", whereas `video` has no such fallback.
  return {
    prompt: textOf(form.prompt),
    model,
    duration: form.duration || '10',
    aspectRatio: form.aspectRatio || '16:9',
    resolution: form.resolution || '720p',
    audioEnabled: form.audioEnabled !== false,
    imageUrls,
    videoUrls,
    ...owner(form),
    fieldValue: form.fieldValue || (VIDEO_FIELD_MODELS.includes(model) ? 'portrait-hd' : undefined),
    image: textOf(form.image) || imageUrls[0],
    video: textOf(form.video) || undefined,
  }
}

/**
 * Returns the first fault in this order, or `false` when there is none.
 */
function digitalHumanFault({ image, video, audio, prompt, driveMode, voiceSelect }: OrderForm) {
  const readsText = driveMode === 'text'
  if (!isPresent(image) && !isPresent(video)) return '请选择数字形象'
  if (readsText && !isPresent(prompt)) return '请输入口播文案'
  // Measured after trimming, in UTF-16 units: 1000 passes, 1001 doesn't, and an emoji usually
  // takes two or more.
  if (readsText && textOf(prompt).length > LONGEST_SCRIPT) return '口播文案不能超过1000字'
  // Audio is needed in every mode but "text", a missing mode included. In "text" mode it is needed
  // just for the uploaded voice; `Number` lets "11" match as well as 11.
  const needsAudio = !readsText || Number(voiceSelect) === UPLOADED_VOICE
  return needsAudio && !isPresent(audio) && '请上传或生成音频'
}

/**
 * With no `voiceSelect`, a form that has audio sends 11 and one without sends 1. `emotion` doubles
 * as the emotion prompt when that is blank.
 */
const digitalHumanBody = (form: OrderForm) => ({
  ...trimmed(form, 'image', 'video', 'audio', 'prompt'),
  ...asGiven(form, 'userId', 'username', 'driveMode', 'language', 'voiceSource', 'voiceAssetId', 'emotion'),
  voiceSelect: Number(form.voiceSelect ?? (isPresent(form.audio) ? UPLOADED_VOICE : 1)),
  aspectRatio: form.aspectRatio || '3:4',
  emotionPrompt: form.emotionPrompt || form.emotion || '',
})

/**
 * Stands outside the builder because the check yields the link that the body needs, and because
 * the toast and the error use different words.
 */
function xhsRewrite(form: OrderForm = {}) {
  const source = form.prompt || form.url
  const link = extractFirstHttpUrl(source)
  // The link fills both fields, and the whole pasted text travels beside it.
  if (link) return postAiOrder('xhs/rewrite/generate', { prompt: link, url: link, sourceText: textOf(source) })
  showToast('请粘贴小红书链接')
  return Promise.reject(new Error('小红书链接不能为空'))
}

/**
 * Each member takes a form and resolves the created order. The bodies list their fields by name,
 * so a new form field isn't sent until its `build` mentions it.
 */
export const submitters = {
  generateImage: buildAiOrderSubmitter({ path: 'nano-banana2/generate', required: [PROMPT], build: imageBody }),
  generateVideo: buildAiOrderSubmitter({
    path: 'video/generate',
    required: [PROMPT],
    // Looks at `image` alone: a form with just `imageUrls` is refused for these models.
    validate: form =>
      REAL_PERSON_VIDEO_MODELS.includes(videoModelOf(form)) && !isPresent(form.image) && '真人视频创作必须提供图片',
    build: videoBody,
  }),
  generateTvc: buildAiOrderSubmitter({
    path: 'tvc/generate',
    required: [PROMPT, PRODUCT_PICTURE],
    build: form => ({
      ...trimmed(form, 'prompt', 'image'),
      aspectRatio: form.aspectRatio || '16:9',
      duration: form.duration || '10',
      ...owner(form),
    }),
  }),
  generateTvcLine: buildAiOrderSubmitter({
    path: 'tvc-line/generate',
    required: [PROMPT, PRODUCT_PICTURE],
    // Ratio and duration are fixed, whatever the form holds.
    build: form => ({ ...trimmed(form, 'prompt', 'image'), aspectRatio: 'auto', duration: '10', ...owner(form) }),
  }),
  generateHeadTailVideo: buildAiOrderSubmitter({
    path: 'head-tail/generate',
    required: ['image1', 'image2'].map(key => ({ key, message: '请上传首尾两张参考图' })),
    // Duration goes out as a number here, while the other video bodies pass on the form's value or
    // the text "10".
    build: form => ({ ...asGiven(form, 'prompt', 'image1', 'image2'), duration: Number(form.duration || 10) }),
  }),
  generateVideoFromVideo: buildAiOrderSubmitter({
    path: 'hot-video-simple/generate',
    required: [{ key: 'video', message: '请上传参考视频' }],
    build: form => ({
      prompt: form.prompt || '',
      video: textOf(form.video),
      fieldValue: form.fieldValue || 'portrait-hd',
      duration: form.duration || '10',
    }),
  }),
  generateMotionVideo: buildAiOrderSubmitter({
    path: 'hot-video/generate',
    required: ['image', 'video'].map(key => ({ key, message: '请上传参考图片和视频' })),
    build: form => ({ ...asGiven(form, 'prompt', 'image', 'video'), fieldValue: form.fieldValue || 'portrait-hd' }),
  }),
  generateDigitalHuman: buildAiOrderSubmitter({
    path: 'infinite-talk/generate',
    validate: digitalHumanFault,
    build: digitalHumanBody,
  }),
  generateDigitalHumanDubbing: buildAiOrderSubmitter({
    path: 'infinite-talk2/generate',
    required: [
      { key: 'video', message: '请上传视频' },
      { key: 'prompt', message: '请输入配音文本' },
    ],
    build: form => trimmed(form, 'video', 'prompt'),
  }),
  cloneAudio: buildAiOrderSubmitter({
    path: 'audio/clone',
    loadingTitle: '生成中...',
    required: [
      { key: 'text', message: '请输入文本内容' },
      { key: 'audio', message: '请上传参考音频' },
    ],
    build: form => ({ ...trimmed(form, 'text', 'audio'), ...owner(form) }),
  }),
  xhsGenerate: buildAiOrderSubmitter({
    path: 'xhs/generate',
    required: [{ key: 'prompt', message: '请输入文案需求' }],
    build: form => trimmed(form, 'prompt'),
  }),
  xhsOneclickGenerate: buildAiOrderSubmitter({
    path: 'xhs-oneclick/generate',
    validate: form => listed(form.images).length === 0 && '请上传商品图',
    // Positions count after blanks are dropped: `['', 'a', 'b']` makes "a" the product and "b" the
    // style. Further pictures are ignored.
    build: form => ({
      productImage: listed(form.images)[0],
      styleImage: listed(form.images)[1] ?? '',
      prompt: textOf(form.prompt),
      imageCount: form.imageCount || 6,
      aspectRatio: form.aspectRatio || '9:16',
      resolution: form.resolution || '2k',
    }),
  }),
  generatePayNewYear: buildAiOrderSubmitter({
    path: 'pay-new-year/generate',
    required: [PICTURE],
    // The number 0 is falsy and so goes out as the text "0".
    build: form => ({
      ...trimmed(form, 'prompt', 'image'),
      actionIndex: form.actionIndex || '0',
      clothingIndex: form.clothingIndex || '0',
      sceneIndex: form.sceneIndex || '0',
    }),
  }),
  generateImageToText: buildAiOrderSubmitter({
    path: 'image-to-text/generate',
    required: [PICTURE_URL],
    build: form => trimmed(form, 'imageUrl', 'prompt'),
  }),
  watermarkRemove: buildAiOrderSubmitter({
    path: 'watermark-remove/generate',
    required: [{ key: 'prompt', message: '请粘贴作品链接' }],
    // The pasted text is sent under both names as it is, without extracting a link.
    build: form => ({ url: textOf(form.prompt), prompt: textOf(form.prompt) }),
  }),
  promptReverse: buildAiOrderSubmitter({
    path: 'prompt-reverse/generate',
    required: [PICTURE_URL],
    build: form => trimmed(form, 'imageUrl', 'prompt'),
  }),
  generateClothingExtract: buildAiOrderSubmitter({
    path: 'clothing-extract/generate',
    required: [PICTURE],
    build: form => trimmed(form, 'image'),
  }),
  xhsRewrite,
}
