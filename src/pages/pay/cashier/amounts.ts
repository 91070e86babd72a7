import Big from 'big.js'
import { fenToYuan } from '@/tamsel/helper/money'
import { decimalOf } from '@/tamsel/helper/number'
import { textOf } from '@/tamsel/helper/text'

/** The first setting that has been made. 0 and `false` are settings too. */
export const firstGiven = <Value>(...values: Value[]) => values.find(value => textOf(value) !== '')

export const yuanText = (fen: number) => `￥${fenToYuan(fen)}`

/** Cut, so that a balance never reads higher than it is: "1268.50" → "1268.5", "3680.125" → "3680.12" */
export const computeText = (value: unknown) => decimalOf(value)?.round(2, Big.roundDown).toFixed() ?? '--'

/** Benefits are priced to the sixth decimal. */
export const benefitComputeText = (value: unknown) => decimalOf(value)?.round(6, Big.roundDown).toFixed() ?? '--'
