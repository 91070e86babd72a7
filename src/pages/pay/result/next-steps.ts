import { type PayOrder, PayOrderType } from '@/tamsel/api/pay/order'
import { isFilmOrderType, orderTypeIn } from '@/tamsel/platform/pay/order-types'
import {
  CASHIER_PAGE,
  filmOrderRoute,
  PARCEL_PAGE,
  type PayRoute,
  payOrderListRoute,
} from '@/tamsel/platform/pay/routes'
import type { Id } from '@/tamsel/request'
import type { PayResult } from './use-pay-result'

/** What the result page was opened with. */
export interface Payment {
  id: Id
  orderType: PayOrderType
  pointOrder: boolean
  rechargeOrderId?: Id
}

export interface NextStep extends PayRoute {
  label: string
}

type KnownOrder = Pick<PayOrder, 'channelOrderType' | 'orderType' | 'merchantOrderId'>

const isParcel = orderTypeIn(PayOrderType.DELIVERY)
const isTopUp = orderTypeIn(
  PayOrderType.PHONE_RECHARGE,
  PayOrderType.ELECTRIC_RECHARGE,
  PayOrderType.WALLET_RECHARGE,
  'recharge',
)

export const resolvedOrderType = (payment: Payment, payOrder?: KnownOrder) =>
  payOrder?.channelOrderType || payOrder?.orderType || payment.orderType

function payAgain(payment: Payment, payOrder?: KnownOrder): NextStep {
  const { id, orderType, pointOrder } = payment
  const topUpId = isTopUp(resolvedOrderType(payment, payOrder)) ? payOrder?.merchantOrderId : undefined
  const rechargeOrderId = payment.rechargeOrderId || topUpId || undefined
  const params = { id, orderType, pointOrder: pointOrder ? 1 : undefined, rechargeOrderId }
  return { label: '重新支付', path: CASHIER_PAGE, params }
}

/** The ways on beside "返回首页", the main one first. */
export function nextSteps(
  result: PayResult,
  payment: Payment,
  payOrder?: KnownOrder,
  isGroupOrder = false,
): NextStep[] {
  const type = resolvedOrderType(payment, payOrder)
  const backToParcels = isParcel(type) ? [{ label: '返回寄件', path: PARCEL_PAGE, params: {} }] : []

  switch (result) {
    case 'paid': {
      const orders = isFilmOrderType(type) ? filmOrderRoute(payment.id) : payOrderListRoute(type, payment)
      const groups = isGroupOrder ? [{ label: '我的拼团', path: '/pages/activity/groupon/order', params: {} }] : []
      return [{ label: isParcel(type) ? '继续寄件' : '查看订单', ...orders }, ...groups]
    }
    case 'failed':
      return [payAgain(payment, payOrder), ...backToParcels]
    case 'closed':
      return backToParcels
    case 'unpaid':
      return []
  }
}
