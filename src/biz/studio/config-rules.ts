// Reading a capability's input configuration, with the catalogue's entry behind it.
import { itemsOf } from '@/tamsel/helper/list'
import { textOf } from '@/tamsel/helper/text'

type Settings = Record<string, unknown>

export const DYNAMIC_TEXT_FIELDS = new Map([
  ['targetDescription', { label: '目标描述', placeholder: '例如：耳环、包包、连衣裙', maxLength: 100 }],
  ['replaceRegion', { label: '被替换区域', placeholder: '例如：耳环、上衣、背景', maxLength: 100 }],
])

const VOICE_DEFAULTS = {
  defaultVoiceId: '',
  defaultSpeed: 1,
  defaultVolume: 1,
  defaultPitch: 0,
  defaultEmotion: 'neutral',
  textRequired: true,
  voiceIdRequired: true,
  outputFormat: 'mp3',
}

/**
 * Keys with an undefined value still matter: `layered` copies just the keys it finds here, so
 * taking one out drops that field from the result of `resolveMediaLabels`.
 */
const MEDIA_LABELS = {
  imageLabel: undefined,
  imageTip: undefined,
  imageRequired: undefined,
  videoLabel: undefined,
  videoTip: undefined,
  videoRequired: undefined,
  maxVideos: undefined,
  promptLabel: undefined,
  placeholder: '',
  actionText: undefined,
}

/**
 * Matches exactly: 'TRUE', 'yes' and 2 count as off, as does a missing value.
 */
export const isFlagOn = (value: unknown) => value === true || value === 1 || value === '1' || value === 'true'

export const cleanStringList = (list: unknown) =>
  itemsOf(list)
    .map(entry => textOf(entry || ''))
    .filter(text => text && text !== '[object Object]')

/**
 * With options a and b, a wanted c and a fallback b, this gives b; without that fallback it gives
 * a, the first option. An empty list can refuse nothing, so the fallback itself is returned, or
 * the wanted value if there is none.
 */
export function pickOption(list: unknown, wanted: unknown, fallback?: unknown) {
  const options = cleanStringList(list)
  const offered = [wanted, fallback].map(textOf).find(text => options.includes(text))
  return offered ?? options[0] ?? textOf(fallback || wanted)
}

/**
 * The keys of `defaults` decide which fields come out. Just null and undefined fall through, so a
 * 0, false or '' in `config` still beats the feature.
 */
const layered = (config: Settings, feature: Settings, defaults: Settings): Settings =>
  Object.fromEntries(Object.entries(defaults).map(([key, value]) => [key, config[key] ?? feature[key] ?? value]))

export const resolveVoiceDefaults = (config: Settings, feature: Settings) => ({
  voiceIdOptions: cleanStringList(config.voiceIdOptions ?? feature.voiceIdOptions),
  emotionOptions: cleanStringList(config.emotionOptions ?? feature.emotionOptions),
  ...layered(config, feature, VOICE_DEFAULTS),
})

export const resolveMediaLabels = (config: Settings, feature: Settings) => layered(config, feature, MEDIA_LABELS)

/**
 * For the field `image` this reads `imageRequired`; a 0 there makes it optional, while null or a
 * missing key leaves `defaultValue` to decide.
 */
export const isFieldRequired = (config: Settings | undefined, field: string, defaultValue = true) =>
  isFlagOn(config?.[`${field}Required`] ?? defaultValue)
