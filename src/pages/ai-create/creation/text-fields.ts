// One-line inputs that a capability asks for beside the prompt, such as a poster's headline.
import type { CreationSettings, TextFieldSetting } from '@/biz/studio/catalogue'
import { DYNAMIC_TEXT_FIELDS, isFlagOn } from '@/biz/studio/config-rules'
import { itemsOf, unique } from '@/tamsel/helper/list'
import { textOf } from '@/tamsel/helper/text'

export interface DynamicTextField {
  key: string
  label: string
  placeholder: string
  defaultValue: string
  required: boolean
  maxLength: number
}

/**
 * Names that must not become text fields: most belong to other parts of the form, while
 * 'constructor' and 'prototype' have a meaning of their own in JavaScript.
 */
const RESERVED = [
  ...['prompt', 'text', 'image', 'images', 'audio', 'videoFile', 'voiceId', 'speed', 'volume', 'pitch', 'emotion'],
  ...['aspectRatio', 'resolution', 'duration', 'imageCount', 'generateCopywriting', 'variant', 'motionMode', 'mask'],
  ...['styleSelects', 'constructor', 'prototype'],
]
const LONGEST_TEXT = 2000

/**
 * The first character must be a letter, which also keeps out '__proto__'.
 */
const isOwnKey = (key: unknown): key is string =>
  typeof key === 'string' && /^[a-z]\w*$/i.test(key) && !RESERVED.includes(key)

const declaredIn = (settings: CreationSettings) => itemsOf<TextFieldSetting | null>(settings.textFields)

/**
 * The model's layer comes before the feature's, and within a layer the list entry before the
 * single setting. For 'slogan' the latter are sloganLabel, defaultSlogan, sloganRequired and so
 * on.
 */
function fieldOf(key: string, layers: CreationSettings[]): DynamicTextField {
  const base = DYNAMIC_TEXT_FIELDS.get(key) ?? { label: key, placeholder: '', maxLength: LONGEST_TEXT }
  /** Each layer may say it in its list of text fields, or in a setting of its own. */
  const said = (member: keyof TextFieldSetting, setting: string) =>
    layers.flatMap(layer => [declaredIn(layer).find(field => field?.key === key)?.[member], layer[setting]])
  // Keeps false, 0 and an empty text as answers, where find(Boolean) would skip them:
  // replaceRegionRequired: 0 makes that field optional. If nothing is said, a field is required.
  const firstSet = (values: unknown[]) => values.find(value => value !== undefined && value !== null)
  return {
    key,
    label: textOf(said('label', `${key}Label`).find(Boolean) ?? base.label),
    placeholder: textOf(said('placeholder', `${key}Placeholder`).find(Boolean) ?? base.placeholder),
    defaultValue: String(firstSet(said('defaultValue', `default${key.charAt(0).toUpperCase()}${key.slice(1)}`)) ?? ''),
    required: isFlagOn(firstSet(said('required', `${key}Required`)) ?? true),
    maxLength: Number(said('maxLength', `${key}MaxLength`).find(Boolean)) || base.maxLength,
  }
}

export function resolveDynamicTextFields(
  activeFields: string[],
  model: CreationSettings = {},
  config: CreationSettings = {},
) {
  const declared = [model, config].flatMap(declaredIn).map(field => field?.key)
  // Known keys come first and skip the key check; a key declared by both model and feature gives
  // one field. Declaring isn't enough: activeFields must list the key too.
  return unique([...DYNAMIC_TEXT_FIELDS.keys(), ...declared.filter(isOwnKey)])
    .filter(key => activeFields.includes(key))
    .map(key => fieldOf(key, [model, config]))
}
