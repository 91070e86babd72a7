import Big from 'big.js'
import { fenToYuan } from '@/tamsel/helper/money'
import { textOf } from '@/tamsel/helper/text'

/** Floored and at least 0; what is no number counts 0. */
export const whole = (value: unknown) => (Number.isFinite(Number(value)) ? Math.max(0, Math.floor(Number(value))) : 0)

/** The first setting that has been made. 0 and `false` are settings too. */
export const firstGiven = <Value>(...values: Value[]) => values.find(value => textOf(value) !== '')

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

export const yuanText = (fen: number) => `￥${fenToYuan(fen)}`

/** Cut, so that a balance never reads higher than it is: "1268.50" → "1268.5", "3680.125" → "3680.12" */
export const computeText = (value: unknown) => decimalOf(value)?.round(2, Big.roundDown).toFixed() ?? '--'

/** Benefits are priced to the sixth decimal. */
export const benefitComputeText = (value: unknown) => decimalOf(value)?.round(6, Big.roundDown).toFixed() ?? '--'
