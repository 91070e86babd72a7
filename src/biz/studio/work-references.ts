import { parseJsonText } from '@/tamsel/helper/json'
import { unique } from '@/tamsel/helper/list'
import { fieldsOf, isRecord } from '@/tamsel/helper/record'
import type { AiOrder } from './api'

/** A video or a sound. */
export const isMediaUrl = (address: string) => /\.(mp4|mov|webm|mkv|avi|mp3|wav|m4a|aac)(\?|$)/i.test(address)

/** The addresses in a text, a list or a file record, each of which may come as JSON text. */
export function addressesIn(source: unknown): string[] {
  const value = parseJsonText(source)
  if (Array.isArray(value)) return value.flatMap(addressesIn)
  if (isRecord(value)) return addressesIn(value.url || value.fileUrl || value.imageUrl || value.path)
  return typeof value === 'string' && value ? [value] : []
}

/** The pictures that a work was made from. A `promptImages` field has the last word, also when it is empty. */
export function workPromptImages(order: AiOrder) {
  const inputs = fieldsOf(order.inputParams)
  const sources =
    'promptImages' in order
      ? order.promptImages
      : [order.images, order.imageUrl, inputs.images, inputs.image, inputs.imageUrl]
  return unique(addressesIn(sources).filter(address => !isMediaUrl(address)))
}
