import { fieldsOf } from '@/tamsel/helper/record'

/** A text that holds a JSON list or record becomes that; everything else stays as it is. */
export function parseJsonText(value: unknown): unknown {
  if (typeof value !== 'string' || !/^\s*[[{]/.test(value)) return value
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}

/** A record, given as such or as JSON text; an empty one for anything else. */
export const parseJsonObject = (value: unknown) => fieldsOf(parseJsonText(value))
