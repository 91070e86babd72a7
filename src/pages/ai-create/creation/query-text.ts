// Addresses that other apps write arrive encoded once, twice or three times.

import { safeDecodeURIComponent } from '@/kit/pages'
import { parseJsonText } from '@/tamsel/helper/json'
import { unique } from '@/tamsel/helper/list'

export type CreationQuery = Partial<Record<string, string>>

export const decodeRepeated = (text: unknown) =>
  safeDecodeURIComponent(safeDecodeURIComponent(safeDecodeURIComponent(String(text ?? ''))))

function urlList(value: unknown): unknown[] {
  if (Array.isArray(value)) return value
  const text = decodeRepeated(value).trim()
  const parsed = parseJsonText(text)
  return Array.isArray(parsed) ? parsed : text.split(',')
}

/** Each list is one, or its JSON text, or addresses with commas between them. */
export const mergeUrlLists = (...lists: unknown[]) =>
  unique(
    lists
      .flatMap(urlList)
      .map(url => decodeRepeated(url).trim())
      .filter(Boolean),
  )
