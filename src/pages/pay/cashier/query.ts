import { type CashierQuery, PayOrderType } from '@/tamsel/api/pay/order'
import { isBenefitOrderType, isCouponPackageOrderType } from '@/tamsel/platform/pay/order-types'
import type { Id } from '@/tamsel/request'

/** What the cashier knows of an order before it has asked the backend. */
export interface OrderQuery {
  id?: Id
  orderType: PayOrderType
  pointOrder?: boolean
  rechargeOrderId?: Id
}

export type CashierTask =
  | { mode: 'payOrder'; query: OrderQuery }
  | { mode: 'checkout'; checkoutId: string }
  | { mode: 'benefitCompute'; benefitOrderId: string }

const LEGACY_FILM_PAGE = '2'

const cashierType = (orderType: PayOrderType) => (isBenefitOrderType(orderType) ? 'benefit' : orderType)

export function readCashierQuery(query: CashierQuery): CashierTask {
  const { id, checkoutId, pageType, rechargeOrderId } = query
  if (query.orderType === 'benefit' && checkoutId) return { mode: 'checkout', checkoutId: String(checkoutId) }

  const unnamedType = pageType === LEGACY_FILM_PAGE ? PayOrderType.FILM : PayOrderType.MALL
  const orderType = cashierType(query.orderType || String(unnamedType))
  const benefitOrderId = String(query.benefitOrderId)
  if (orderType === 'benefit' && !id && /^\d+$/.test(benefitOrderId)) return { mode: 'benefitCompute', benefitOrderId }

  const pointOrder = ['1', 'true'].includes(String(query.pointOrder))
  return { mode: 'payOrder', query: { id, orderType, pointOrder, rechargeOrderId } }
}

/** The backend's word on the type holds, except against the two that only the opening page can know. */
export function settledOrderType(asked: PayOrderType, channelOrderType: PayOrderType | null | undefined) {
  const stays = !channelOrderType || isCouponPackageOrderType(asked) || isBenefitOrderType(asked)
  return stays ? asked : cashierType(channelOrderType)
}
