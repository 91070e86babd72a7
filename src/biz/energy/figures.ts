// The activity's figures are worked out in decimals: in floating point, 0.29 × 100 cut to two digits is 28.99.
import Big from 'big.js'
import { formatDecimal, formatTruncatedDecimal } from '@/tamsel/api/energy/helpers'
import { decimalOf } from '@/tamsel/helper/number'
import { textOf } from '@/tamsel/helper/text'

const TEN_THOUSAND = 10_000

/** The backend writes some amounts with separators: "1,234.5" → "1234.5" */
export const ungrouped = (amount: unknown) => textOf(amount).replaceAll(',', '')

/** 100 × a rate, cut and without the sign "%": 0.12345, 2 → "12.34". Nothing for what is no number. */
export function percentOf(rate: unknown, maxFraction: number) {
  const decimal = decimalOf(rate)
  return decimal && formatDecimal(decimal.times(100).toFixed(), maxFraction)
}

/** 0.58, 0 → "58%" */
export function rateText(rate: unknown, maxFraction: number, missing = '--') {
  const percent = percentOf(rate, maxFraction)
  return percent === undefined ? missing : `${percent}%`
}

/** From 10000 up in "万", and cut: 25990, 2 → "2.59万"; 12.5, 2, 2 → "12.50". Nothing for what is no number. */
export function compactAmount(value: unknown, maxFraction: number, minFraction = 0) {
  const amount = decimalOf(value)
  if (!amount) return undefined
  const cut = (figure: Big) => formatTruncatedDecimal(figure.toFixed(), maxFraction, minFraction)
  return amount.abs().lt(TEN_THOUSAND) ? cut(amount) : `${cut(amount.times(Big(1).div(TEN_THOUSAND)))}万`
}

/** How full a bar is, from 0 to 100; empty when the whole is not above 0. */
export function filledPercent(part: unknown, whole: unknown) {
  const total = decimalOf(whole)
  if (!total?.gt(0)) return 0
  const percent = (decimalOf(part) ?? Big(0)).times(100).div(total).toNumber()
  return Math.min(100, Math.max(0, percent))
}
