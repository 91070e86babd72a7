import { pickOption } from '@/biz/studio/config-rules'
import { toFiniteOrNull } from '@/biz/studio/work-amount'
import { clamp } from '@/tamsel/helper/number'
import { textOf } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'
import { withSeconds } from './model-options'
import type { CreationRules } from './rules'

/** An uploaded file, one of the member's voice assets, or a finished work. */
export type AudioSource = 'upload' | 'asset' | 'library'

export interface CreationForm {
  prompt: string
  /** What is read aloud. */
  text: string
  image: string
  /** The phone's file of `image`, when that has just been uploaded. */
  imageLocalPath: string
  maskUrl: string
  /** With labelled slots, an empty text is an empty slot. */
  images: string[]
  video: string
  audio: string
  audios: string[]
  audioDurations: number[]
  audioSource: AudioSource
  audioAssetId: Id
  audioAssetName: string
  voiceConsentAccepted: boolean
  voiceId: string
  /** The three voice parameters stay as typed, so that "1." can become "1.2". */
  speed: string
  volume: string
  pitch: string
  emotion: string
  variant: string
  aspectRatio: string
  duration: string
  resolution: string
  imageCount: number
  generateCopywriting: boolean
  motionMode: string
  actionIndex: string
  clothingIndex: string
  sceneIndex: string
  dynamicTextInputs: Record<string, string>
}

export const VOICE_PARAMETERS = [
  { field: 'speed', label: '语速' },
  { field: 'volume', label: '音量' },
  { field: 'pitch', label: '音调' },
] as const

const STYLE_ACTION_OPTIONS = ['元气甜美型', '经典稳重型', '迷人冷艳型', '活泼可爱型', '温婉知性型']
const STYLE_CLOTHING_OPTIONS = ['宋韵花冠', '宋明仙气', '唐风牡丹', '明制马面裙', '港风丝绒', '学院大衣']
const STYLE_SCENE_OPTIONS = ['瑞雪红墙', '柿柿如意', '辞旧迎新', '烟火人间', '简洁背景']

export const STYLE_LISTS = [
  { field: 'actionIndex', label: '动作', options: STYLE_ACTION_OPTIONS },
  { field: 'clothingIndex', label: '服装', options: STYLE_CLOTHING_OPTIONS },
  { field: 'sceneIndex', label: '场景', options: STYLE_SCENE_OPTIONS },
] as const

export const clampImageCount = (value: unknown) => clamp(Math.trunc(toFiniteOrNull(value) ?? 1), 1, 10)

export const readsAsTrue = (value: unknown) => !['', '0', 'false', 'no', 'off'].includes(textOf(value).toLowerCase())

/** What a model brings with it. Prompt and media are the member's, and stay. */
export function modelDefaults(rules: CreationRules, { isSwitch = false } = {}) {
  const { optionValue, config, imageCountOptions } = rules
  const resolution = optionValue('defaultResolution') || '2k'
  const count = clampImageCount(optionValue('defaultImageCount'))
  const duration = pickOption(rules.durationOptions, withSeconds(optionValue('defaultDuration') || '10s'), '10s')
  return {
    aspectRatio: pickOption(
      rules.aspectRatioOptions,
      optionValue('defaultAspectRatio') || '9:16',
      (isSwitch && config.defaultAspectRatio) || '9:16',
    ),
    resolution: pickOption(rules.resolutionOptions, resolution, isSwitch ? '2k' : resolution),
    ...((!isSwitch || rules.durationOptions.length > 0) && { duration }),
    imageCount: imageCountOptions.includes(String(count)) ? count : clampImageCount(imageCountOptions[0]),
    voiceId: textOf(optionValue('defaultVoiceId') || rules.voiceIdOptions[0]),
    speed: String(toFiniteOrNull(optionValue('defaultSpeed')) ?? 1),
    volume: String(toFiniteOrNull(optionValue('defaultVolume')) ?? 1),
    pitch: String(toFiniteOrNull(optionValue('defaultPitch')) ?? 0),
    emotion: textOf(optionValue('defaultEmotion') || rules.emotionOptions[0] || 'neutral'),
    dynamicTextInputs: Object.fromEntries(rules.textFields.map(({ key, defaultValue }) => [key, defaultValue])),
  }
}

export const NO_AUDIO = { audio: '', audioAssetId: '', audioAssetName: '' }

export const newCreationForm = (rules: CreationRules): CreationForm => ({
  prompt: '',
  text: '',
  image: '',
  imageLocalPath: '',
  maskUrl: '',
  images: [],
  video: '',
  ...NO_AUDIO,
  audios: [],
  audioDurations: [],
  audioSource: rules.config.audioAssetEnabled ? 'asset' : 'upload',
  voiceConsentAccepted: false,
  variant: rules.variants[0]?.value || rules.config.method,
  duration: '10s',
  ...modelDefaults(rules),
  generateCopywriting:
    rules.hasField('generateCopywriting') && readsAsTrue(rules.optionValue('defaultGenerateCopywriting')),
  motionMode: textOf(rules.config.defaultMotionMode || rules.config.motionModeOptions?.[0]?.value || '1'),
  actionIndex: '0',
  clothingIndex: '0',
  sceneIndex: '0',
})

/** A prompt that only repeats a variant's default goes with that variant; the member's own words stay. */
export function variantChange({ variants }: CreationRules, { prompt }: CreationForm, variant: string) {
  const isOwn = prompt.trim() && !variants.some(({ defaultPrompt }) => defaultPrompt === prompt)
  return { variant, prompt: isOwn ? prompt : '' }
}
