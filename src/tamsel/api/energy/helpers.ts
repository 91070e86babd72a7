import Big from 'big.js'
import { randomText } from '@/tamsel/helper/id'
import type { Id } from '@/tamsel/request'
import { requestNumbers } from '@/tamsel/request/request-numbers'
import type { Decimal } from '../values'

const LARGEST_EXPONENT = 40

/** JSON writes a tiny number so: 1e-7 → "0.0000001"; whatever has no exponent stays as it is. */
export function expandExponent(value: Decimal | null | undefined) {
  const text = String(value ?? '')
  const exponent = /^-?\d+(?:\.\d+)?e([+-]?\d+)$/i.exec(text)?.[1]
  if (exponent === undefined) return text
  return Math.abs(Number(exponent)) > LARGEST_EXPONENT ? '' : Big(text).toFixed()
}

const digitCount = (digits: number) => Math.max(0, Math.trunc(digits) || 0)

/** Groups the thousands and cuts the fraction as text, so nothing is ever rounded up: "1234.5678", 2 → "1,234.56". */
export function formatDecimal(value: Decimal | null | undefined, maxFraction = 12) {
  const text = expandExponent(value)
  const sign = text.startsWith('-') ? '-' : ''
  const [whole = '', fraction = ''] = text.slice(sign.length).split('.')
  const grouped = whole.replace(/^0+(?=\d)/, '').replace(/\B(?=(\d{3})+$)/g, ',') || '0'
  const cut = fraction.slice(0, maxFraction).replace(/0+$/, '')
  return cut ? `${sign}${grouped}.${cut}` : sign + grouped
}

/** `formatDecimal`, with zeros filled in up to `minFraction`: "12.3", 4, 2 → "12.30". */
export function formatTruncatedDecimal(value: Decimal | null | undefined, maxFraction = 0, minFraction = 0) {
  const most = digitCount(maxFraction)
  const least = Math.min(digitCount(minFraction), most)
  const text = formatDecimal(value, most)
  if (least === 0) return text
  const [whole, fraction = ''] = text.split('.')
  return `${whole}.${fraction.padEnd(least, '0')}`
}

/** The value is in percent already: 12.345 → "12.34%". */
export const percentText = (value: Decimal | null | undefined) =>
  value === null || value === undefined ? '--' : `${formatDecimal(value, 2)}%`

/**
 * Cuts toward zero in floating point (0.29, 2 → 0.28): good for a progress ring, never for an amount.
 * @public
 */
export function truncateNumber(value: Decimal | null | undefined, digits = 0) {
  const number = Number(value)
  if (!Number.isFinite(number)) return 0
  const scale = 10 ** digitCount(digits)
  return Math.trunc(number * scale) / scale
}

/**
 * The idempotency key of one write, for `sendOnce`: the signed-in member's own, and the same across restarts until the
 * write has been carried out. `operation` names everything that makes up the write ("restock:7101:3"): under the key of
 * an open one, another would pass as its retry, and never be carried out.
 */
export const persistentKey = (operation: string, scope: Id = 'self') => ({
  newNumber: () => [operation, scope, Date.now().toString(36), randomText(10)].join('-'),
  identify: () => operation,
  storageKey: (memberId: Id) => `energy:idempotency:${operation}:${memberId}`,
})

/**
 * The same key by hand, until `clearPersistentKey` is called.
 * @public
 */
export const createPersistentKey = (operation: string, scope?: Id) =>
  requestNumbers(persistentKey(operation, scope)).take(undefined).requestNo

/** @public */
export const clearPersistentKey = (operation: string) => requestNumbers(persistentKey(operation)).renew()
