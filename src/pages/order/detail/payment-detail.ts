import type { PayOrder } from '@/tamsel/api/pay/order'
import type { TradeOrder } from '@/tamsel/api/trade/order'
import { amountOf, whole } from '@/tamsel/helper/number'

export interface OrderPaymentDetail {
  /** Whether a part of the order was paid with compute. */
  isComboPay: boolean
  paymentName: string
  /** What the part that was paid in money is called. */
  channelLabel: string
  channelPrice: number
  computeDeductPrice: number
  /** A decimal of at most six places, without trailing zeros. */
  computeAmount: string
}

export function buildPaymentDetail(
  order: Pick<TradeOrder, 'payPrice' | 'payChannelName'>,
  payOrder: Pick<PayOrder, 'channelPrice' | 'computeDeductPrice' | 'computeAmount'>,
): OrderPaymentDetail {
  const computeDeductPrice = whole(payOrder.computeDeductPrice)
  const isComboPay = computeDeductPrice > 0
  return {
    isComboPay,
    paymentName: isComboPay ? `算力+${order.payChannelName || '支付宝支付'}` : order.payChannelName || '-',
    channelLabel: (order.payChannelName || '支付宝').includes('支付宝') ? '支付宝实付' : '实付现金',
    channelPrice: whole(payOrder.channelPrice ?? order.payPrice - computeDeductPrice),
    computeDeductPrice,
    computeAmount: amountOf(payOrder.computeAmount).round(6).toFixed(),
  }
}
