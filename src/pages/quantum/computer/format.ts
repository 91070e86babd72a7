// How the quantum computer writes its figures. Amounts are cut, percentages and rates are rounded.
import { expandExponent, formatDecimal } from '@/tamsel/api/energy/helpers'
import type { QuantumLevelState } from '@/tamsel/api/energy/quantum'
import type { Decimal } from '@/tamsel/api/values'
import { padTwoDigits, splitDuration } from '@/tamsel/composables/use-countdown'
import { type TimeValue, timeFormat, toTimestamp } from '@/tamsel/helper/date'
import { decimalOf } from '@/tamsel/helper/number'

export const NO_FIGURE = '—'
export const MINUTE_MS = 60_000
export const HOUR_MS = 60 * MINUTE_MS

type Maybe<Value> = Value | null | undefined

/** 1234567.1234567 → "1,234,567.123456" */
export function formatQuantumNumber(value: Maybe<Decimal>, decimals = 6) {
  // Exponents are written out first, since "1e-7" would fail the test for plain digits although it
  // is a number.
  const text = expandExponent(value)
  // Empty text, null or "12 块" gives the dash, so a missing amount does not look like a zero.
  return /^-?\d+(\.\d+)?$/.test(text) ? formatDecimal(text, decimals) : NO_FIGURE
}

/** In ms; 0 for what is no time. */
export const quantumTimeValue = (value: TimeValue) => toTimestamp(value) ?? 0

/**
 * `||` also turns an empty text into the dash, which `??` would let through.
 */
export const quantumDateTimeText = (value: TimeValue) => timeFormat(value, 'yyyy-mm-dd hh:MM') || NO_FIGURE

/** "04:09", "01:04:09" or "2天 01:04:09" */
export function formatQuantumDuration(ms: Maybe<Decimal>) {
  // undefined, infinite values and text that is no number count as 0 and read "00:00".
  const { hours, minutes, seconds } = splitDuration(Number.isFinite(Number(ms)) ? Number(ms) : 0)
  // `hours` is the total and may exceed a day: 90 061 000 ms gives 25, of which 1 stays on the
  // clock and 24 become the day in front. Below one hour the clock has only two parts.
  const clock = (hours > 0 ? [hours % 24, minutes, seconds] : [minutes, seconds]).map(padTwoDigits).join(':')
  return hours >= 24 ? `${Math.floor(hours / 24)}天 ${clock}` : clock
}

/** 100 000 → "1.6分钟" */
export const quantumMinutesText = (ms: Maybe<number>) => `${formatQuantumNumber((ms ?? 0) / MINUTE_MS, 1)}分钟`

/** 0.123456789 → "12.3457%" */
export function quantumPercentText(fraction: Maybe<Decimal>) {
  const percent = decimalOf(fraction)?.times(100).round(4)
  // A decimal object is truthy even at zero, so 0 reads "0%" and only an unreadable fraction gets
  // the dash.
  return percent ? `${percent.toFixed()}%` : NO_FIGURE
}

/** "Lv.6", or "V9" for a temporary state. */
export function quantumLevelText(state: Maybe<Partial<Pick<QuantumLevelState, 'code' | 'level'>>>) {
  // Level 0 is a real level, so only undefined and null are turned away.
  if (state?.level === undefined || state.level === null) return NO_FIGURE
  return `${state.code?.startsWith('V') ? 'V' : 'Lv.'}${state.level}`
}
