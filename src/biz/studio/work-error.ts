// Providers word a failure in many shapes; a member reads one line.
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'

const REFUSED_CONTENT = '内容安全校验未通过'
const ERROR_KEYS = new Set([
  ...['err', 'errmsg', 'errormessage', 'message', 'reason', 'failedreason', 'failreason'],
  ...['errorcode', 'code', 'statusmessage', 'progressmessage', 'detail', 'msg'],
])

const errorEntriesOf = (record: object) => Object.entries(record).filter(([key]) => ERROR_KEYS.has(key.toLowerCase()))

/** Of a record, only the fields that tell of a failure. */
export const errorFieldsOf = (value: unknown) => Object.fromEntries(errorEntriesOf(fieldsOf(value)))

export function sanitizeWorkError(value: unknown) {
  const text = textOf(value)
  return text.includes('content_policy_violation') ? REFUSED_CONTENT : text.replace(/\s+/g, ' ')
}

/** A record is asked for its error fields first, and for all the others only when those say nothing. */
export function collectErrorTexts(value: unknown, depth = 3, seen = new Set<object>()): string[] {
  if (value === undefined || value === null || depth < 0) return []
  if (['string', 'number', 'boolean'].includes(typeof value)) return [sanitizeWorkError(value)]
  if (typeof value !== 'object' || seen.has(value)) return []
  seen.add(value)
  const textsOf = (entries: [string, unknown][]) =>
    entries.flatMap(([, entry]) => collectErrorTexts(entry, depth - 1, seen))
  const named = textsOf(errorEntriesOf(value))
  return named.length > 0 ? named : textsOf(Object.entries(value))
}

export const workErrorText = (value: unknown = '') =>
  collectErrorTexts(value)
    .filter(Boolean)
    .join('；')
    .replaceAll('小云雀', 'AI')
    .replace(/content_policy_violation/gi, REFUSED_CONTENT)
    .replace(/content policy/gi, '内容安全校验')
    .trim()
