// Money in this area is yuan with up to two decimals.
import Big from 'big.js'
import type { RechargeProduct } from '@/tamsel/api/recharge'
import { amountOf, decimalOf } from '@/tamsel/helper/number'

/** What is no finite number counts 0. */
export const numberOf = (value: unknown) => decimalOf(value)?.toNumber() ?? 0

/** "10.50" → "10.5", "10.00" → "10". What is no plain number stays as it is. */
export function trimNumberText(value: unknown, fallback = '0') {
  const text = String(value ?? '')
  return /^-?\d+\.\d+$/.test(text) ? text.replace(/\.?0+$/, '') : text || fallback
}

export const isSameAmount = (a: unknown, b: unknown) => Big(numberOf(a)).minus(numberOf(b)).abs().lt(0.01)

/** The share of the face value that the member pays: above 0 and at most 1. */
export function normalizeDiscountRate(value: unknown, fallback = 1) {
  const rate = numberOf(value)
  return rate > 0 && rate <= 1 ? rate : fallback
}

export const discountedPrice = (amount: unknown, rate: unknown = 1) =>
  amountOf(amount).times(normalizeDiscountRate(rate)).round(2).toNumber()

/** 0.95 → "9.5折" */
export const discountRateText = (rate: unknown = 1) => `${Big(normalizeDiscountRate(rate)).times(10).round(2)}折`

export interface PricedProduct extends RechargeProduct {
  discountRate: number
  price: number
  vipPrice: number
  discountText: string
}

export function priced(product: RechargeProduct): PricedProduct {
  const discountRate = normalizeDiscountRate(product.userDiscountRate)
  const price = discountedPrice(product.denomination, discountRate)
  return { ...product, discountRate, price, vipPrice: price, discountText: discountRateText(discountRate) }
}
