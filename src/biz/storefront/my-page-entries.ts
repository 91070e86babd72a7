import { isRecord } from '@/tamsel/helper/record'
import { buildEntryConfigQuery, readEntry, type ServiceEntry, thisPhone } from '@/tamsel/platform/service-entry'

const SCENE = 'MY_PAGE'

export type MyPageEntry = Omit<ServiceEntry, 'title' | 'disabled'> & { label: string }

export const buildMyPageEntryQuery = (phone = thisPhone()) => buildEntryConfigQuery(phone, SCENE)

function readMyPageEntry(config: unknown, position: number): MyPageEntry | undefined {
  if (!isRecord(config)) return undefined
  const entry = readEntry(config)
  if (!entry) return undefined
  const { title, disabled, ...fields } = entry
  if (disabled) return undefined
  const sort = Number(config.sort)
  return {
    ...fields,
    ...(fields.bridgeEnabled && { sceneCode: SCENE }),
    label: title,
    sort: Number.isFinite(sort) ? sort : position,
  }
}

/**
 * The usable entries of an answer, the first of each code. Unlike the service grids, the user centre has no disabled
 * entries, and one without a sort key stands among the others by its position.
 */
export function normalizeMyPageEntries(configs: unknown): MyPageEntry[] {
  if (!Array.isArray(configs)) return []
  return configs
    .flatMap((config, position) => readMyPageEntry(config, position) ?? [])
    .filter((entry, _, all) => entry === all.find(({ entryCode }) => entryCode === entry.entryCode))
    .sort((a, b) => a.sort - b.sort)
}
