// The catalogue's entry, overlaid by what the backend has configured for the same feature.
import type { AiCapability } from '@/biz/studio/api'
import {
  capabilityCodeOf,
  normalizeCapabilityFields,
  resolveGenerateMethod,
  resolveOutputType,
} from '@/biz/studio/capability-kind'
import { AI_CREATE_FEATURES, type AiCreateFeature, catalogueEntry } from '@/biz/studio/catalogue'
import { resolveMediaLabels, resolveVoiceDefaults } from '@/biz/studio/config-rules'
import { aiModelLabel } from '@/biz/studio/work-labels'
import { parseJsonObject } from '@/tamsel/helper/json'
import { cleanedName } from './display-names'
import type { CreationEntry } from './entry'
import { isDefaultModel, normalizeModelOption, optionsIn, presentModelCode, routeOptions } from './model-options'

export interface CreationFeatureConfig extends AiCreateFeature {
  outputType?: string
  imageTip?: string
  maskLabel?: string
  resolutionLabel?: string
  copywritingLabel?: string
  copywritingTip?: string
  textRequired?: boolean
  voiceIdRequired?: boolean
  audioAssetEnabled?: boolean
  motionModeOptions?: { value: string | number; label: string; desc?: string }[]
  defaultMotionMode?: string | number
}

/**
 * Partial because both sides of the overlay may lack anything: a backend config states only what
 * it changes, and the base may be an empty object.
 */
type Settings = Partial<CreationFeatureConfig>

/**
 * Matched whole and with case, so "Image" does not count as a picture name.
 */
const PICTURE_NAMES = ['image', 'gpt-image2', 'nanoBanana2']

/** A feature that the catalogue lacks gets the picture entry, which only a picture capability may build on. */
function baseOf(entry: AiCreateFeature, { featureKey, code, capabilityCode, modelType }: AiCapability): Settings {
  const isPicture = [featureKey, code, capabilityCode, modelType].some(name => PICTURE_NAMES.includes(name ?? ''))
  // Compared by identity: landing on the shared picture entry is taken as "not in the catalogue"
  // unless one of the four names is a picture name. Otherwise an unknown capability would inherit
  // the picture entry's texts and defaults.
  return entry !== AI_CREATE_FEATURES.image || isPicture ? entry : {}
}

/**
 * The first list present stands for all three. An empty array counts as present, so it hides the
 * lists after it and those of the base.
 */
const presetsOf = ({ promptLibrary, promptPresets, promptTips }: Settings) =>
  promptLibrary || promptPresets || promptTips

export function resolveFeatureConfig({ currentFeature, capability }: CreationEntry): CreationFeatureConfig {
  const entry = catalogueEntry(currentFeature)
  if (!capability) return entry

  const base = baseOf(entry, capability)
  // Nulls are dropped because a spread would let them blank the catalogue's value. Empty strings,
  // 0 and false stay: a defaultMotionMode of null keeps the base's mode, while 0 replaces it.
  const own = Object.entries(parseJsonObject(capability.inputConfig)).filter(([, value]) => value !== null)
  const config: Settings = Object.fromEntries(own)
  const code = capabilityCodeOf(capability)
  const statedType = config.outputType || config.resultType || capability.type
  // The config wins over the capability, but the resolved code and stated type are put last so
  // that neither source's raw modelType or type can replace them.
  const both = { ...capability, ...config, modelType: code, type: statedType }
  // The method and the fields are worked out from this value, while the returned outputType
  // prefers the stated type and uses this only when none is stated.
  const outputType = resolveOutputType(both)
  const modelName = capability.displayName || capability.modelName || capability.modelType || capability.code
  // This is the fallback for the cleaned modelName below. It is needed when the capability names
  // no model, or when scrubbing leaves only a number; then the config's or the catalogue's name
  // shows instead.
  const builtName = cleanedName(modelName || config.modelName, base.modelName || capability.name || 'AI创作')
  const modelOptions = optionsIn(config.modelOptions)

  // Later lines win, so the order is base, config, labels and voice defaults, then the fields
  // settled one by one. Those joined with || treat 0 and empty text as unset: a configured
  // defaultImageCount of 0 over a catalogue value of 2 gives 2.
  return {
    ...base,
    ...config,
    ...resolveMediaLabels(config, base),
    ...resolveVoiceDefaults(config, base),
    key: capability.featureKey || base.key || currentFeature,
    title: capability.name || config.title || base.title || 'AI创作',
    subtitle: String(capability.subtitle || config.subtitle || config.description || base.subtitle || ''),
    method: resolveGenerateMethod(both, outputType),
    resultType: config.resultType || statedType || outputType,
    outputType: statedType || outputType,
    modelName: cleanedName(modelName, builtName),
    modelType: presentModelCode(code),
    fields: normalizeCapabilityFields(config.fields, outputType),
    defaultPrompt: config.defaultPrompt || base.defaultPrompt || '',
    promptLibrary: presetsOf(config) || presetsOf(base),
    defaultAspectRatio: config.defaultAspectRatio || base.defaultAspectRatio || '9:16',
    defaultResolution: config.defaultResolution || base.defaultResolution || '2k',
    defaultDuration: config.defaultDuration || base.defaultDuration || '10s',
    defaultImageCount: config.defaultImageCount || base.defaultImageCount || 1,
    modelOptions: modelOptions.length > 0 ? modelOptions : routeOptions(capability),
    route: capability.defaultRoute,
    priceConfig: capability.priceConfig ?? {},
  }
}

export const isOneclickNote = ({ key }: CreationFeatureConfig) => key.toLowerCase() === 'xhsoneclick'

function offeredModels(config: CreationFeatureConfig, capability: AiCapability | undefined) {
  // An option without a modelType is dropped before the choice, so it can never be the default or
  // the first.
  const options = optionsIn(config.modelOptions)
    .map(normalizeModelOption)
    .filter(option => option.modelType)
  const [first] = options
  if (first) return isOneclickNote(config) ? [options.find(isDefaultModel) ?? first] : options
  // A capability whose options are all unusable offers no model at all; the feature's own model
  // stands in only when the backend gave no capability.
  if (capability || !config.modelType) return []
  // Its lists, defaults and limits are the feature's own, which stand behind every option.
  const { modelType, modelName, title, subtitle } = config
  return [normalizeModelOption({ modelType, name: aiModelLabel(modelName || title || modelType), desc: subtitle }, 0)]
}

/** What stays the same for as long as the page is open. */
export function describeFeature(entry: CreationEntry) {
  // Resolved once, so that the config and the models derived from it agree for as long as the page
  // uses them.
  const config = resolveFeatureConfig(entry)
  return { ...entry, config, availableModels: offeredModels(config, entry.capability) }
}

export type CreationFeature = ReturnType<typeof describeFeature>
