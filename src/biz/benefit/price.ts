import type { BenefitPriceFields } from '@/tamsel/api/benefit'
import { textOf } from '@/tamsel/helper/text'

export interface BenefitPrice {
  /** Nothing may be bought or paid at a price that is not valid. */
  valid: boolean
  /** Whole fen. */
  cash: number
  /** A decimal text without trailing zeros in its fraction. */
  compute: string
  hasCompute: boolean
}

const KNOWN_MODES = ['FIXED', 'RATIO']

/** Digits with an optional fraction: no sign, exponent or blank. */
export const isPlainDecimal = (text: string) => /^\d+(\.\d+)?$/.test(text)

const withoutTrailingZeros = (decimal: string) => (decimal.includes('.') ? decimal.replace(/\.?0*$/, '') : decimal)

/** A missing amount must not read as free, which `Number(null)` and `Number('')` would make of it. */
const toFen = (amount: BenefitPriceFields['cashPrice']) => (textOf(amount) ? Number(amount) : Number.NaN)

/** The price of a SKU, payment option, quote or order. Only one without a payment mode falls back on `price`. */
export function normalizeBenefitPrice(priced?: BenefitPriceFields | null): BenefitPrice {
  if (!priced) return { valid: false, cash: 0, compute: '0', hasCompute: false }

  const mode = priced.paymentMode || priced.paymentConfig?.mode
  const cash = toFen(mode ? priced.cashPrice : (priced.cashPrice ?? priced.price))
  const compute = String(priced.computeAmount ?? (mode ? '' : 0))
  const valid =
    (!mode || KNOWN_MODES.includes(mode)) && Number.isSafeInteger(cash) && cash >= 0 && isPlainDecimal(compute)

  return { valid, cash, compute: withoutTrailingZeros(compute), hasCompute: valid && /[1-9]/.test(compute) }
}

export const isComputeOnly = (price: BenefitPrice) => price.hasCompute && price.cash === 0
