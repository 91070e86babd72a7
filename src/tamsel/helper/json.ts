import { jsonOrText } from '@/kit/network'
import { fieldsOf } from './record'

/** A text that holds a JSON list or record becomes that; everything else stays as it is. */
export const parseJsonText = (value: unknown) =>
  typeof value === 'string' && /^\s*[[{]/.test(value) ? jsonOrText(value) : value

/** A record, given as such or as JSON text; an empty one for anything else. */
export const parseJsonObject = (value: unknown) => fieldsOf(parseJsonText(value))
