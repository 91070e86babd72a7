import { isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import type { Answer } from '@/tamsel/request'

/** A record, the answer that carries it, or nothing. */
export type Wrapped<Fields> = Fields | Answer<Fields | null> | null | undefined

export function recordIn(input: Wrapped<object>): Record<string, unknown> {
  if (!isRecord(input)) return {}
  return isRecord(input.data) ? input.data : input
}

export const isOn = (flag: unknown) => flag === true || flag === 1 || flag === '1'

export const wordOf = (value: unknown) => textOf(value).toUpperCase()

export const timeOf = (value: unknown) => (typeof value === 'number' || typeof value === 'string' ? value : '')
