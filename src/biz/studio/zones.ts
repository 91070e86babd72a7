/*
 * Turns the server's list of zones into entries with defaults filled in, and gives each its
 * colours and page address. Entries are filtered first, then freed of repeats, then sorted. In
 * that order a switched-off entry cannot claim a key from a valid one, and among valid repeats the
 * first received wins whatever its sort.
 */
import { itemsOf } from '@/tamsel/helper/list'
import { withQuery } from '@/tamsel/helper/query'
import { isRecord } from '@/tamsel/helper/record'
import type { AiToolCategory } from './api'

export interface CreationZone extends AiToolCategory {
  title: string
  description: string
  icon: string
  count: number
  capabilityCodes: string[]
}

const isWritten = (value: unknown) => typeof value === 'string' && value.trim() !== ''

const isOffered = (entry: unknown) =>
  isRecord(entry) && entry.enabled === true && isWritten(entry.key) && isWritten(entry.name)

/**
 * A missing or unreadable sort counts as 0, and numeric text such as '1' works. Ties keep the
 * order received.
 */
export const bySort = (one: { sort?: unknown }, other: { sort?: unknown }) =>
  (Number(one.sort) || 0) - (Number(other.sort) || 0)

export const firstOfEachKey = <Item extends { key: string }>(items: Item[]) =>
  items.filter((item, at) => items.findIndex(({ key }) => key === item.key) === at)

export function normalizeCreationZones(answer: unknown): CreationZone[] {
  // An answer that is no list is an error, so it cannot be mistaken for an empty set of zones.
  if (!Array.isArray(answer)) throw new Error('专区列表返回异常')
  return firstOfEachKey<AiToolCategory>(answer.filter(isOffered))
    .map(category => ({
      ...category,
      title: category.name,
      description: category.description || '',
      icon: category.icon || 'apps',
      count: Math.max(0, Number(category.capabilityCount) || 0),
      capabilityCodes: itemsOf(category.capabilityCodes).filter(code => typeof code === 'string'),
    }))
    .sort(bySort)
}

/**
 * Only # with six hex digits passes; '#abc' gives the fallback.
 */
const colour = (given: string | undefined, fallback: string) => (/^#[\da-f]{6}$/i.test(given ?? '') ? given : fallback)

export const zoneThemeStyle = (zone: Partial<AiToolCategory> = {}) => ({
  '--zone-accent': colour(zone.themeColor, '#4774ee'),
  '--zone-tint': colour(zone.backgroundColor, '#f8faff'),
  '--zone-icon': colour(zone.iconBackgroundColor, '#eaf0ff'),
  '--zone-border': colour(zone.borderColor, '#e2eafa'),
})

export const zoneAddress = ({ route, key }: CreationZone) =>
  route === '/pages/women-studio/index'
    ? '/pages/ai-women-studio/index'
    : withQuery('/pages/ai-tools/index', { zone: key })
