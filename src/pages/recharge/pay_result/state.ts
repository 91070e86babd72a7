import { type PayOrder, PayOrderStatus, PayOrderType } from '@/tamsel/api/pay/order'
import { RECHARGE_ORDER_TYPE } from '@/tamsel/api/recharge'

export type PayState = 'waiting' | 'paid' | 'cancelled'

const PAY_STATES: Record<number, PayState> = {
  [PayOrderStatus.WAITING]: 'waiting',
  [PayOrderStatus.PAID]: 'paid',
  [PayOrderStatus.REFUNDED]: 'cancelled',
  [PayOrderStatus.CLOSED]: 'cancelled',
}

const LIST_TYPES: Record<number, number> = {
  [PayOrderType.PHONE_RECHARGE]: RECHARGE_ORDER_TYPE.PHONE,
  [PayOrderType.ELECTRIC_RECHARGE]: RECHARGE_ORDER_TYPE.ELECTRICITY,
}

/**
 * A caller that has seen the payment succeed may say so before the backend knows. Its word does not stand against an
 * order that the backend has closed or refunded.
 */
export function payStateOf(payOrder: Pick<PayOrder, 'status'> | undefined, wasSeenPaid: boolean) {
  const state = payOrder && PAY_STATES[payOrder.status]
  return wasSeenPaid && state !== 'cancelled' ? 'paid' : state
}

/** The kind of order list that shows what this pay order pays; none for any other business. */
export const listTypeOf = (payOrder?: Pick<PayOrder, 'channelOrderType' | 'orderType'>) =>
  LIST_TYPES[Number(payOrder?.channelOrderType ?? payOrder?.orderType)]
