import type { AiCapability } from '@/biz/studio/api'
import { capabilityCreateUrl, isListable, normalizeCapability } from '@/biz/studio/tool-cards'
import { bySort, firstOfEachKey } from '@/biz/studio/zones'
import { parseJsonObject } from '@/tamsel/helper/json'
import { withQuery } from '@/tamsel/helper/query'
import { fieldsOf } from '@/tamsel/helper/record'

function itemOf(capability: AiCapability) {
  const { key, groupKey, groupName } = fieldsOf(parseJsonObject(capability.inputConfig).womenStudio)
  const card = normalizeCapability(capability)
  if (!key || !groupKey || !groupName || !isListable(card)) return []
  const place = { key: String(key), group: String(groupKey), groupName: String(groupName) }
  return [{ ...card, ...place, title: card.name, desc: card.description }]
}

export type WomenStudioItem = ReturnType<typeof itemOf>[number]

export const womenStudioItems = (capabilities: AiCapability[]) =>
  firstOfEachKey(capabilities.flatMap(itemOf)).sort(bySort)

/** In the order of their first items, which also name them. */
export const womenStudioGroups = (items: WomenStudioItem[]) =>
  firstOfEachKey(items.map(({ group, groupName }) => ({ key: group, name: groupName })))

export const womenStudioCreateUrl = (item: WomenStudioItem) =>
  withQuery(capabilityCreateUrl(item), { source: 'women-studio', studio: item.key })
