// Which feature the page's address asks for, and what the backend knows about it.
import { type AiCapability, ThirdPartyApi } from '@/biz/studio/api'
import type { CapabilityQuery } from '@/biz/studio/api/capabilities'
import { DIALOGUE_CODE, resolveFeatureKey } from '@/biz/studio/catalogue'
import { unique } from '@/tamsel/helper/list'
import { textOf } from '@/tamsel/helper/text'
import { TASK_SOURCE, taskFeature } from './poster-task'
import type { CreationQuery } from './query-text'
import { mergeShopLaunchContext, withShopProduct } from './shop-product'

export interface CreationEntry {
  query: CreationQuery
  /** A key of the catalogue, or a name that only the backend knows. */
  currentFeature: string
  capability?: AiCapability
}

/** A finished work or a template, handed over to fill the form. */
export type CreationDraft = Record<string, unknown>

const GENERIC_FEATURES = ['image', 'video', 'text']

export const isDialogueTemplate = (templateId: unknown) => /^(dialogue|original)-/i.test(textOf(templateId))

const forCapability = (code: string) => ({ capabilityCode: code, modelType: code, feature: code })

/** A template's draft says which capability it is for; whatever belongs to the dialogue is the dialogue. */
export function settleQuery(given: CreationQuery, draft: CreationDraft = {}): CreationQuery {
  const query = { ...mergeShopLaunchContext(given) }
  if (query.templateId && textOf(draft.templateId) === query.templateId)
    Object.assign(query, forCapability(textOf(draft.capabilityCode)), { routeId: textOf(draft.routeId) })
  const isDialogue = isDialogueTemplate(query.templateId) || textOf(query.capabilityCode) === DIALOGUE_CODE
  return isDialogue ? { ...query, ...forCapability(DIALOGUE_CODE) } : query
}

export function featureOf(query: CreationQuery) {
  const named = resolveFeatureKey(query.feature)
  const coded = GENERIC_FEATURES.includes(named) && resolveFeatureKey(query.capabilityCode || query.modelType)
  const fallback = query.source === TASK_SOURCE ? taskFeature(query.taskType) : 'image'
  return resolveFeatureKey(query.remoteFeatureKey) || coded || named || fallback
}

/** The ways to ask for the capability, the most exact first. */
export function detailQueries(query: CreationQuery, currentFeature: string): CapabilityQuery[] {
  const isTooGeneral = query.capabilityCode && GENERIC_FEATURES.includes(textOf(query.feature))
  const codes = [query.capabilityCode, query.modelType]
  const keys = [query.remoteFeatureKey, isTooGeneral ? '' : query.feature || currentFeature]
  return [
    ...unique(codes.filter(Boolean)).map(capabilityCode => ({ capabilityCode })),
    ...unique(keys.filter(Boolean)).map(featureKey => ({ featureKey })),
  ]
}

/** Never rejects: without a capability the page runs on the catalogue. */
async function loadCapabilityDetail(queries: CapabilityQuery[]) {
  const failures: unknown[] = []
  for (const query of queries) {
    const detail = await ThirdPartyApi.getCapabilityDetail(query).catch(error => void failures.push(error))
    if (detail && (detail.id || detail.featureKey || detail.code || detail.capabilityCode || detail.name)) return detail
  }
  if (failures.length > 0) console.warn('[AI Create] 获取AI功能详情失败，使用本地兜底', failures.at(-1))
  return undefined
}

export async function loadCreationEntry(given: CreationQuery, draft?: CreationDraft): Promise<CreationEntry> {
  const settled = settleQuery(given, draft)
  const currentFeature = featureOf(settled)
  const [capability, query] = await Promise.all([
    loadCapabilityDetail(detailQueries(settled, currentFeature)),
    withShopProduct(settled),
  ])
  return { query, currentFeature, capability }
}
