// A benefit checkout's options as pay methods, priced by the backend's latest quote.
import { computeCovers } from '@/biz/benefit/payment'
import { isComputeOnly, normalizeBenefitPrice } from '@/biz/benefit/price'
import type { BenefitCheckout, BenefitCheckoutQuote, BenefitOrder, BenefitPaymentOption } from '@/tamsel/api/benefit'
import type { Decimal } from '@/tamsel/api/values'
import { benefitComputeText } from '@/tamsel/helper/amounts'
import { sameId } from '@/tamsel/helper/id'
import type { Id } from '@/tamsel/request'
import { cashMethods, type PayMethod } from './methods'

export interface CheckoutMethod extends PayMethod {
  optionId: Id
  cashPrice: number
  /** Absent when the option has no compute part. */
  computeAmount?: string
}

export interface CheckoutFacts {
  checkout?: BenefitCheckout
  quote?: BenefitCheckoutQuote
  lockedOptionId?: Id
  availableCompute?: Decimal
}

export const BENEFIT_COMPUTE = { kind: 'benefitCompute', channelValue: 'compute', title: '算力支付' } as const

function methodsOf(option: BenefitPaymentOption, facts: CheckoutFacts): CheckoutMethod[] {
  const { checkout, quote, lockedOptionId, availableCompute } = facts
  const price = normalizeBenefitPrice(sameId(quote?.paymentOptionId, option.id) ? { ...option, ...quote } : option)
  if (!price.valid) return []

  const isFrozen = checkout?.computeStatus === 'FROZEN'
  const needsBalance = price.hasCompute && !isFrozen && checkout?.computeStatus !== 'SETTLED'
  const isLockedOut = lockedOptionId !== undefined && !sameId(lockedOptionId, option.id)
  const value = `benefit-option:${option.id}`
  const shared = {
    optionId: option.id,
    cashPrice: price.cash,
    computeAmount: price.hasCompute ? price.compute : undefined,
    disabled: isLockedOut || (needsBalance && !computeCovers(availableCompute, price.compute)),
  }
  if (isComputeOnly(price))
    return [
      { ...BENEFIT_COMPUTE, ...shared, value, frozenCompute: isFrozen && !isLockedOut ? price.compute : undefined },
    ]

  return cashMethods(option.channelCodes ?? [], ['mock', 'personal_qr']).map(method => ({
    ...method,
    ...shared,
    value: `${value}:${method.channelValue}`,
    title: price.hasCompute ? `${method.title} + ${benefitComputeText(price.compute)} 算力` : method.title,
  }))
}

export const checkoutMethods = (facts: CheckoutFacts) =>
  facts.checkout?.paymentOptions?.flatMap(option => methodsOf(option, facts)) ?? []

/** The choice stays while it can. Once a price has been quoted, no other option is slipped in for it. */
export function keptChoice(methods: PayMethod[], payment: string, isQuoted: boolean) {
  const values = methods.filter(({ disabled }) => !disabled).map(({ value }) => value)
  if (values.includes(payment)) return payment
  return isQuoted ? '' : (values[0] ?? '')
}

/** The backend prices an order anew when it places it, and a coupon may have run out since the quote. */
export function costsAsShown(placed: BenefitOrder, { cashPrice, computeAmount = '0' }: CheckoutMethod) {
  const { cash, compute } = normalizeBenefitPrice(placed)
  return cash === cashPrice && compute === computeAmount
}

/** Why a quote must not be used, if it must not. A coupon never takes the last fen of a cash part. */
export function quoteFault({ paymentOptionId, baseCashPrice, cashPrice }: BenefitCheckoutQuote, optionId: Id) {
  if (!sameId(paymentOptionId, optionId)) return '报价方案不一致，请重试'
  const leavesCash = Number.isSafeInteger(Number(cashPrice)) && Number(cashPrice) >= 1
  return Number(baseCashPrice) > 0 && !leavesCash ? '现金报价无效' : undefined
}
