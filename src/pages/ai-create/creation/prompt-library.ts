import type { PromptSources } from '@/biz/studio/catalogue/types'
import { buildPromptLibraryModel, normalizePromptLibrary, type PromptPreset } from '@/biz/studio/prompt-presets'
import { type ModelOption, textsOf } from './model-options'
import type { CreationRules } from './rules'

export interface PromptLibraryEntry {
  /** The key of the model option. */
  key: string
  name: string
  prompts: PromptPreset[]
}

const listsOf = (sources: PromptSources = {}) => [sources.promptLibrary, sources.promptPresets, sources.promptTips]

function modelKeysOf({ modelKeys, modelKey, modelType, capabilityCode }: PromptPreset) {
  return textsOf(modelKeys?.length ? modelKeys : [modelKey, modelType, capabilityCode])
}

function entryOf(
  { config, selectedVariant, selectedModelType }: CreationRules,
  model?: ModelOption,
): PromptLibraryEntry {
  const modelType = model?.modelType || selectedModelType
  const { key, name, aliases } = buildPromptLibraryModel({ model, modelType, featureKey: config.key })
  const own = normalizePromptLibrary(...listsOf(model), model?.defaultPrompt)
  const defaultPrompt = selectedVariant?.defaultPrompt || config.defaultPrompt
  const presets =
    own.length > 0 ? own : normalizePromptLibrary(...listsOf(selectedVariant), ...listsOf(config), defaultPrompt)
  const suits = (keys: string[]) => keys.length === 0 || keys.some(named => aliases.includes(named))
  return { key, name, prompts: presets.filter(preset => suits(modelKeysOf(preset))) }
}

/** The presets of each model. One that names no model belongs to all of them. */
export function promptLibraryOf(rules: CreationRules) {
  const entries = rules.availableModels.map(model => entryOf(rules, model))
  const current = entries.find(({ key }) => key === rules.selectedModel?.key) ?? entryOf(rules)
  return { entries, current }
}
