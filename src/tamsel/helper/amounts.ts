import Big from 'big.js'
import { fenToYuan } from './money'
import { decimalOf } from './number'

/** 1990 → "￥19.90" */
export const yuanText = (fen: number) => `￥${fenToYuan(fen)}`

/** Cut, so that a balance never reads higher than it is: "1268.50" → "1268.5", "3680.125" → "3680.12" */
export const computeText = (value: unknown) => decimalOf(value)?.round(2, Big.roundDown).toFixed() ?? '--'

/** Benefits are priced to the sixth decimal. */
export const benefitComputeText = (value: unknown) => decimalOf(value)?.round(6, Big.roundDown).toFixed() ?? '--'
