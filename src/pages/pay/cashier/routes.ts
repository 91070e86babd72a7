import type { PayOrderType } from '@/tamsel/api/pay/order'
import {
  isBenefitOrderType,
  isCouponPackageOrderType,
  isMallOrderType,
  isPrivilegeOrderType,
} from '@/tamsel/platform/pay/order-types'
import { alreadyPaidRoute, PAY_RESULT_PAGE, type PayRoute, paySuccessRoute } from '@/tamsel/platform/pay/routes'
import type { Id } from '@/tamsel/request'
import { isWalletTopUp } from './order-types'

export interface OrderIdentity {
  id: Id
  orderType: PayOrderType
  merchantOrderId?: Id
  pointOrder?: boolean
}

/** Without a `payState` the result page finds out by itself. */
export const resultRoute = ({ id, orderType, pointOrder }: OrderIdentity): PayRoute => ({
  path: PAY_RESULT_PAGE,
  params: { id, orderType, pointOrder: pointOrder ? 1 : undefined },
})

/** For an order that was paid while the cashier watched it. */
export function afterPaymentRoute(order: OrderIdentity) {
  const { id, orderType, merchantOrderId } = order
  if (isWalletTopUp(orderType)) return paySuccessRoute('recharge', id)
  const hasDetailPage = isBenefitOrderType(orderType) || (isMallOrderType(orderType) && merchantOrderId)
  return hasDetailPage ? alreadyPaidRoute(orderType, id, merchantOrderId) : resultRoute(order)
}

/** For an order that was paid before the cashier opened. */
export function foundPaidRoute(order: OrderIdentity) {
  const { id, orderType } = order
  const hasOwnEnding = isCouponPackageOrderType(orderType) || isPrivilegeOrderType(orderType)
  return hasOwnEnding ? paySuccessRoute(orderType, id) : afterPaymentRoute(order)
}

export const benefitDetailRoute = (id: Id): PayRoute => ({ path: '/pages/benefit/order-detail', params: { id } })
