import Big from 'big.js'
import type { PayOrder } from '@/tamsel/api/pay/order'
import type { TradeOrder } from '@/tamsel/api/trade/order'

export interface OrderPaymentDetail {
  /** Whether a part of the order was paid with compute. */
  isComboPay: boolean
  paymentName: string
  channelPrice: number
  computeDeductPrice: number
  /** A decimal of at most six places, without trailing zeros. */
  computeAmount: string
}

const isPositive = (value: unknown) => Number.isFinite(Number(value)) && Number(value) > 0

const wholeAmount = (value: unknown) => (isPositive(value) ? Math.floor(Number(value)) : 0)

function computeText(amount: PayOrder['computeAmount']) {
  try {
    return isPositive(amount) ? new Big(String(amount).trim()).round(6).toFixed() : '0'
  } catch {
    return '0'
  }
}

export function buildPaymentDetail(
  order: Pick<TradeOrder, 'payPrice' | 'payChannelName'>,
  payOrder: Pick<PayOrder, 'channelPrice' | 'computeDeductPrice' | 'computeAmount'>,
): OrderPaymentDetail {
  const computeDeductPrice = wholeAmount(payOrder.computeDeductPrice)
  const isComboPay = computeDeductPrice > 0
  return {
    isComboPay,
    paymentName: isComboPay ? `算力+${order.payChannelName || '支付宝支付'}` : order.payChannelName || '-',
    channelPrice: wholeAmount(payOrder.channelPrice ?? order.payPrice - computeDeductPrice),
    computeDeductPrice,
    computeAmount: computeText(payOrder.computeAmount),
  }
}
