/*
 * Gathers prompt presets from loosely shaped sources into one list and describes the model they
 * belong to. Every source is broken into entries, each entry is read as a preset or discarded, and
 * the first preset with a given prompt is kept. The model description is built separately, from
 * whichever identifiers and names the caller has at hand.
 */
import { parseJsonText } from '@/tamsel/helper/json'
import { itemsOf, unique } from '@/tamsel/helper/list'
import { isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { firstText } from './words'

export interface PromptPreset {
  id: string
  title: string
  prompt: string
  tag?: string
  modelKey?: string
  modelKeys?: unknown[]
  modelType?: string
  capabilityCode?: string
  modelName?: string
}

/** The model that a group of presets belongs to. */
export interface PromptLibraryModel {
  key: string
  name: string
  aliases: string[]
}

const PROMPT_TEXT_KEYS = ['prompt', 'content', 'text', 'value', 'description', 'desc']
const PROMPT_TITLE_KEYS = ['title', 'name', 'label']
const TITLE_LENGTH = 12

function presetEntries(source: unknown): unknown[] {
  const value = parseJsonText(source)
  // The first of the three that is an array wins, even an empty one. Without such an array the
  // record's own values are the entries, whatever their keys.
  if (isRecord(value)) return [value.list, value.items, value.prompts].find(Array.isArray) ?? Object.values(value)
  if (typeof value !== 'string') return itemsOf(value)
  // Plain text is split at line breaks and at semicolons of both widths, so a prompt written this
  // way can't contain a semicolon.
  return value.split(/[\r\n；;]+/).filter(textOf)
}

function presetOf(source: unknown, index: number): PromptPreset | undefined {
  const entry = parseJsonText(source)
  if (typeof entry !== 'string' && !isRecord(entry)) return undefined
  const prompt = isRecord(entry) ? firstText(...PROMPT_TEXT_KEYS.map(key => entry[key])) : entry.trim()
  const opening = prompt.slice(0, TITLE_LENGTH)
  // The index runs over the entries of all sources together, so an entry added earlier shifts the
  // generated ids behind it. An entry's own `id` or `key` isn't affected.
  const id = `${index}-${opening}`
  if (!isRecord(entry)) return { id, title: prompt === opening ? prompt : `${opening}...`, prompt }
  return {
    id: firstText(entry.id, entry.key, id),
    title: firstText(...PROMPT_TITLE_KEYS.map(key => entry[key]), opening),
    prompt,
    tag: firstText(entry.tag, entry.category),
    modelKey: firstText(entry.modelKey),
    modelKeys: itemsOf(entry.modelKeys),
    modelType: firstText(entry.modelType, entry.model),
    capabilityCode: firstText(entry.capabilityCode),
    modelName: firstText(entry.modelName),
  }
}

/** Each source is a list, a record, JSON text or lines of text. A prompt counts once. */
export function normalizePromptLibrary(...sources: unknown[]) {
  const presets = new Map<string, PromptPreset>()
  for (const preset of sources.flatMap(presetEntries).map(presetOf)) {
    // Sources given first take precedence: a later preset with the same prompt is dropped along
    // with its title and tag.
    if (preset?.prompt && !presets.has(preset.prompt)) presets.set(preset.prompt, preset)
  }
  return [...presets.values()]
}

interface ModelSigns {
  model?: Record<string, unknown>
  modelType?: string
  featureKey?: string
}

export function buildPromptLibraryModel({ model = {}, modelType, featureKey }: ModelSigns = {}): PromptLibraryModel {
  const key = firstText(model.key, model.modelKey, model.modelType, modelType, featureKey, 'default')
  // `model.key` is missing here because, when set, it already is `key`, which leads the aliases.
  const ownNames = [model.modelKey, model.modelType, model.capabilityCode, model.routeId, model.channelCode]
  return {
    key,
    name: firstText(model.name, model.displayName, model.modelName, modelType, featureKey, '当前模型'),
    aliases: unique([key, ...ownNames, modelType, featureKey].map(textOf).filter(Boolean)),
  }
}
