// Readers for amounts that come from outside, as numbers, as texts or not at all.
import Big from 'big.js'
import { textOf } from './text'

/** Floored and at least 0; what is no number counts 0. */
export const whole = (value: unknown) => (Number.isFinite(Number(value)) ? Math.max(0, Math.floor(Number(value))) : 0)

/** An exact number; nothing for what is none. */
export function decimalOf(value: unknown) {
  try {
    return Big(textOf(value))
  } catch {
    return undefined
  }
}

/** An exact number of at least 0. */
export function amountOf(value: unknown) {
  const decimal = decimalOf(value)
  return decimal?.gt(0) ? decimal : Big(0)
}

export const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value))
