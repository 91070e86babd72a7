// What a capability makes, asks for and is ordered with, as far as its loosely kept record tells.
import { itemsOf, unique } from '@/tamsel/helper/list'
import { textOf } from '@/tamsel/helper/text'
import { holdsAny } from './words'

type Capability = Record<string, unknown>

/**
 * The rows are tried from top to bottom, so a mode that holds both 'video' and 'image' is a video.
 * Moving a row changes such results.
 */
const CREATE_MODES = {
  motion: ['motion', 'action', 'animate', 'pose', '动作', '模仿', '迁移'],
  video: ['video', 'movie', 'i2v', 't2v', '视频', '数字人', '唱歌'],
  image: [
    'image',
    'img',
    'picture',
    'photo',
    'i2i',
    't2i',
    '文生图',
    '图生图',
    '改图',
    '生图',
    '换装',
    '写真',
    '证件照',
  ],
  audio: ['audio', 'speech', 'voice', 'sound', '音频', '语音', '声音', '配音'],
  text: ['text', 'copywriting', 'caption', 'article', '文案', '文本', '提示词'],
}

/**
 * Tried in order against lower-cased names. The lookahead keeps 'wan-text-to-video' out of the
 * text row, so that it reaches the video row.
 */
const OUTPUT_SIGNS: [type: string, sign: RegExp][] = [
  [
    'text',
    /\b(text(?!-to-(image|video))|copywriting|caption|article|prompt-reverse|watermark|video-graphic-parse)\b|文案|文本|提示词|解析|去水印/,
  ],
  ['image', /\b(t2i|i2i|text-to-image|image-to-image)\b/],
  ['motion', /motion|action|animate|pose|copy-dance|动作|舞蹈|模仿|迁移/],
  ['video', /\b(video|tvc|head-tail|i2v|t2v)\b|视频|数字人|唱歌|修复|补帧/],
]

/**
 * Each key is the name used from here on, and its list holds the other spellings; 'video' becomes
 * `videoFile`.
 */
const FIELD_SPELLINGS = {
  videoFile: ['video', 'videos', 'videoUrl', 'videoUrls'],
  image: ['imageUrl'],
  images: ['imageUrls', 'firstFrameUrl', 'lastFrameUrl'],
  mask: ['maskUrl', 'mask_url', 'maskImage', 'maskImageUrl'],
  audio: ['audios', 'audioUrl', 'audioUrls', 'audio_files', 'voiceUrl'],
}

/** The first row wins that finds its word in the capability's code or feature key. */
const METHOD_SIGNS: { method: string; code: string[]; key?: string[] }[] = [
  { method: 'generateImage', code: ['ai-watermark-remove'], key: ['aiwatermarkremove'] },
  { method: 'xhsOneclick', code: ['xhs-oneclick'], key: ['xhsoneclick'] },
  { method: 'xhsRewrite', code: ['xhs-rewrite'], key: ['xhsrewrite'] },
  { method: 'watermarkRemove', code: ['watermark-remove', 'video-graphic-parse'] },
  { method: 'promptReverse', code: ['prompt-reverse'] },
  { method: 'generateClothingExtract', code: ['clothing-extract'] },
]

const lowerCase = (value: unknown) => textOf(value).toLowerCase()
const isCreateMode = (text: string) => Object.keys(CREATE_MODES).includes(text)
const isMoving = (outputType: string) => outputType === 'video' || outputType === 'motion'

export const isVisual = (outputType: string) => outputType === 'image' || isMoving(outputType)

export const capabilityCodeOf = (capability: Capability) =>
  textOf(capability.code || capability.capabilityCode || capability.modelType)

export function classifyCreateMode(text: unknown, fallback?: unknown) {
  const found = Object.entries(CREATE_MODES).find(([, words]) => holdsAny(text, words))
  // The fallback counts only if it is exactly a mode: 'VIDEO' gives 'video', 'digital' gives an
  // empty text.
  return found?.[0] ?? (isCreateMode(lowerCase(fallback)) ? lowerCase(fallback) : '')
}

export function resolveOutputType(capability: Capability = {}) {
  const mode = classifyCreateMode(capability.createMode || capability.create_mode)
  // Only a visual mode settles the matter, even against `type`: '动作模仿' with type 'image' is
  // motion. An audio or text mode leaves the decision to the steps below.
  if (isVisual(mode)) return mode
  const type = lowerCase(capability.type || capability.outputType || capability.resultType)
  if (isCreateMode(type)) return type
  const { modelType, capabilityCode, code, featureKey, name, title } = capability
  // Spaces keep the parts apart, so the word boundaries in `OUTPUT_SIGNS` hold at the edges of
  // each.
  const names = [modelType || capabilityCode || code, featureKey, name || title].map(lowerCase).join(' ')
  // A type outside the known modes survives if no sign matches: `{ type: 'digital' }` stays
  // 'digital'. With no type either, it is a picture.
  return OUTPUT_SIGNS.find(([, sign]) => sign.test(names))?.[0] ?? (type || 'image')
}

function defaultFields(outputType: string) {
  if (isMoving(outputType)) return ['image', 'prompt', 'aspectRatio', 'resolution', 'duration']
  if (outputType === 'audio') return ['audio', 'prompt']
  // The last list serves pictures and also unknown types such as 'digital'.
  return outputType === 'text' ? ['prompt'] : ['images', 'prompt', 'aspectRatio', 'resolution', 'imageCount']
}

/**
 * A name without a row is returned unchanged, so fields of a feature's own pass through.
 */
const fieldNamed = (name: string) =>
  Object.entries(FIELD_SPELLINGS).find(([, spellings]) => spellings.includes(name))?.[0] ?? name

export function normalizeCapabilityFields(fields: unknown, outputType = 'image') {
  // Spellings are resolved before duplicates go: `['maskUrl', 'prompt', 'mask']` becomes `['mask',
  // 'prompt']`.
  const names = unique(itemsOf(fields).filter(Boolean).map(String).map(fieldNamed))
  return names.length > 0 ? names : defaultFields(outputType)
}

export function resolveGenerateMethod(capability: Capability, outputType = 'image') {
  // The first matching row wins. 'ai-watermark-remove' also contains 'watermark-remove', so its
  // row has to stay above that one.
  const signed = METHOD_SIGNS.find(
    ({ code, key = [] }) => holdsAny(capabilityCodeOf(capability), code) || holdsAny(capability.featureKey, key),
  )
  const byOutput = isMoving(outputType)
    ? 'generateVideo'
    : outputType === 'text'
      ? 'generateImageToText'
      : 'generateImage'
  // A method named by the capability itself comes first, then one found by code or feature key,
  // then the one for the output type.
  return textOf(capability.method) || signed?.method || byOutput
}
