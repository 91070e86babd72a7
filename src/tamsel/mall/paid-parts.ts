import type { PayOrder } from '@/tamsel/api/pay/order'
import { amountOf, whole } from '@/tamsel/helper/number'

/** What a price was paid with. */
export interface PaidParts {
  /** Fen that went through the pay channel. */
  channelPrice: number
  /** Fen that compute covered. */
  computeDeductPrice: number
  /** The compute spent: a decimal of at most six places, without trailing zeros. */
  computeAmount: string
  /** Fen that beans covered. */
  beanDeductPrice: number
}

type PaymentFields = Partial<Pick<PayOrder, 'channelCode' | 'channelPrice' | 'computeDeductPrice' | 'computeAmount'>>

/** Beans are what is left of the price, except that a personal QR code may ask for a few fen less. */
function beansIn(price: number, { channelCode, channelPrice }: PaymentFields, otherwise: number) {
  const isKnown = channelCode !== 'personal_qr' && (channelPrice ?? null) !== null
  return isKnown ? Math.max(0, price - otherwise) : 0
}

export function paidParts(price: number, payment: PaymentFields): PaidParts {
  const computeAmount = amountOf(payment.computeAmount).round(6).toFixed()
  if (payment.channelCode === 'compute')
    return { channelPrice: 0, computeDeductPrice: price, computeAmount, beanDeductPrice: 0 }
  const computeDeductPrice = whole(payment.computeDeductPrice)
  const channelPrice = whole(payment.channelPrice ?? price - computeDeductPrice)
  const beanDeductPrice = beansIn(price, payment, channelPrice + computeDeductPrice)
  return { channelPrice, computeDeductPrice, computeAmount, beanDeductPrice }
}
