import type { Id } from '@/tamsel/request'
import type { CapabilityRoute } from '../api'

/** Prompt presets, in any of the forms that `normalizePromptLibrary` reads. */
export interface PromptSources {
  promptLibrary?: unknown
  promptPresets?: unknown
  promptTips?: unknown
  defaultPrompt?: string
}

export interface TextFieldSetting {
  key?: unknown
  label?: string
  placeholder?: string
  defaultValue?: string | number
  required?: unknown
  maxLength?: number | string
}

/** What a feature sets, and each of its models may set otherwise. */
export interface CreationSettings extends PromptSources {
  modelType?: string
  capabilityCode?: string
  /** The form's inputs, in display order. */
  fields?: string[]
  imagesRequired?: boolean
  minImages?: number
  maxImages?: number
  imageRequired?: boolean
  videoRequired?: boolean
  audioRequired?: boolean
  audioConsentRequired?: boolean
  aspectRatioOptions?: string[]
  resolutionOptions?: string[]
  durationOptions?: string[]
  imageCountOptions?: (number | string)[]
  voiceIdOptions?: string[]
  emotionOptions?: string[]
  defaultAspectRatio?: string
  defaultResolution?: string
  defaultDuration?: string
  defaultImageCount?: number | string
  defaultGenerateCopywriting?: unknown
  defaultVoiceId?: string
  defaultSpeed?: number | string
  defaultVolume?: number | string
  defaultPitch?: number | string
  defaultEmotion?: string
  textFields?: TextFieldSetting[]
  priceText?: string
  route?: CapabilityRoute
  routeId?: Id
  channelId?: Id
  channelCode?: string
  /** A text field K brings settings of its own: "KLabel", "KRequired", "defaultK". */
  [setting: string]: unknown
}

export interface AiModelOption extends CreationSettings {
  name?: string
  desc?: string
}

export interface AiFeatureVariant extends PromptSources {
  label: string
  value: string
  modelName?: string
  desc?: string
  placeholder?: string
  actionText?: string
}

export interface AiCreateFeature extends CreationSettings {
  key: string
  title: string
  subtitle: string
  modelName?: string
  /** The member of `ThirdPartyApi` that orders it; "xhsOneclick" stands for `xhsOneclickGenerate`. */
  method: string
  resultType: string
  fields: string[]
  imageLabel?: string
  /** One label for each picture that is uploaded by itself. */
  imageSlots?: string[]
  videoLabel?: string
  videoTip?: string
  audioLabel?: string
  promptLabel?: string
  actionText?: string
  placeholder?: string
  modelOptions?: AiModelOption[]
  variants?: AiFeatureVariant[]
}
