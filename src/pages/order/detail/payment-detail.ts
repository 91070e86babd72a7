import type { PayOrder } from '@/tamsel/api/pay/order'
import type { TradeOrder } from '@/tamsel/api/trade/order'
import { type PaidParts, paidParts } from '@/tamsel/mall/paid-parts'

export interface OrderPaymentDetail extends PaidParts {
  /** Whether a part of the order was paid with compute. */
  isComboPay: boolean
  paymentName: string
  /** What the part that was paid in money is called. */
  channelLabel: string
}

export function buildPaymentDetail(
  order: Pick<TradeOrder, 'payPrice' | 'payChannelName'>,
  payOrder: Pick<PayOrder, 'channelCode' | 'channelPrice' | 'computeDeductPrice' | 'computeAmount'>,
): OrderPaymentDetail {
  const parts = paidParts(order.payPrice, payOrder)
  const isComboPay = parts.computeDeductPrice > 0 && payOrder.channelCode !== 'compute'
  return {
    ...parts,
    isComboPay,
    paymentName: isComboPay ? `算力+${order.payChannelName || '支付宝支付'}` : order.payChannelName || '-',
    channelLabel: (order.payChannelName || '支付宝').includes('支付宝') ? '支付宝实付' : '实付现金',
  }
}
