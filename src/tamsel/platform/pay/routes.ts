// Where a payment leads. Open a route with `redirect(route.path, route.params)`.
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import { type CashierQuery, PayOrderType, type PayParams } from '@/tamsel/api/pay/order'
import type { WalletRecharge } from '@/tamsel/api/pay/wallet'
import type { Id } from '@/tamsel/request'
import {
  isBenefitOrderType,
  isCouponPackageOrderType,
  isFilmOrderType,
  isMallOrderType,
  isPrivilegeOrderType,
  orderTypeIn,
} from './order-types'

export const CASHIER_PAGE = '/pages/pay/index'
export const PAY_RESULT_PAGE = '/pages/pay/result'
export const PARCEL_PAGE = '/pages/send/fastMail'
const INVOKE_PAGE = '/pages/pay/alipay_invoke/index'
export const COUPON_LIST_PAGE = '/pages/coupon/list'

/** The tabs of the top-up order list, which counts the other way round than `PayOrderType`. */
export const RECHARGE_LIST_TYPE = Object.freeze({ ELECTRIC: 1, PHONE: 2 })

export interface PayRoute {
  path: string
  params: Record<string, Id | undefined>
}

const route = (path: string, params: PayRoute['params'] = {}): PayRoute => ({ path, params })

export const benefitOrderRoute = (payOrderId: Id) => route('/pages/benefit/order-detail', { payOrderId })

export const filmOrderRoute = (payOrderId: Id) => route('/pages/movie/order-detail', { payOrderId })

/** The deductions of a payment as fields of a query. */
export function getPayParamsQuery({
  usePlimbit,
  plimbitDeductPrice = 0,
  useCompute,
  computeDeductPrice = 0,
}: PayParams) {
  return {
    ...(usePlimbit && plimbitDeductPrice > 0 && { usePlimbit: 1, plimbitDeductPrice }),
    ...(useCompute && computeDeductPrice > 0 && { useCompute: 1, computeDeductPrice }),
  }
}

/** For a payment that has to be finished somewhere else, by QR code or by a copied link. */
export const invokeRoute = (
  order: { id: Id; payment: PayChannelCode; orderType: PayOrderType; appId?: Id },
  params: PayParams,
) => route(INVOKE_PAGE, { ...order, ...getPayParamsQuery(params) })

/** After a payment that has just succeeded. */
export function paySuccessRoute(orderType: PayOrderType, id: Id) {
  if (isCouponPackageOrderType(orderType)) return route(COUPON_LIST_PAGE)
  if (isPrivilegeOrderType(orderType)) return route('/pages/active/privilege/pay-success', { id, payOrderId: id })
  return route(PAY_RESULT_PAGE, { id, orderType, payState: 'success' })
}

/** After a payment that has just failed. A top-up's id travels along for the next try. */
export const payFailureRoute = (orderType: PayOrderType, id: Id, rechargeOrderId?: Id) =>
  route(PAY_RESULT_PAGE, { id, orderType, payState: 'fail', rechargeOrderId: rechargeOrderId || undefined })

/** For a pay order that turns out to have been paid before. */
export function alreadyPaidRoute(orderType: PayOrderType, payOrderId: Id, merchantOrderId?: Id | null) {
  if (isBenefitOrderType(orderType)) return benefitOrderRoute(payOrderId)
  if (isMallOrderType(orderType) && merchantOrderId) return route('/pages/order/detail', { id: merchantOrderId })
  return route(PAY_RESULT_PAGE, { id: payOrderId, orderType, payState: 'success' })
}

const ORDER_LISTS: [holds: ReturnType<typeof orderTypeIn>, list: PayRoute][] = [
  [orderTypeIn(PayOrderType.PHONE_RECHARGE), route('/pages/recharge/order-list', { type: RECHARGE_LIST_TYPE.PHONE })],
  [
    orderTypeIn(PayOrderType.ELECTRIC_RECHARGE),
    route('/pages/recharge/order-list', { type: RECHARGE_LIST_TYPE.ELECTRIC }),
  ],
  [
    orderTypeIn(PayOrderType.DELIVERY, PayOrderType.DELIVERY_DIFF, 'express', 'delivery', 'delivery-diff'),
    route(PARCEL_PAGE),
  ],
  [isFilmOrderType, route('/pages/movie/order-list')],
  [orderTypeIn(PayOrderType.RIGHTS_PRODUCT, 'benefit', 'rights-product'), route('/pages/benefit/order-list')],
  [
    orderTypeIn(PayOrderType.MEMBER_RECHARGE, PayOrderType.THIRD_RIGHTS, 'rights', 'third-rights', 'benefit-rights'),
    route('/pages/active/privilege/order-list'),
  ],
  [orderTypeIn(PayOrderType.WALLET_RECHARGE, 'recharge', 'wallet-recharge'), route('/pages/pay/recharge-log')],
  [isCouponPackageOrderType, route(COUPON_LIST_PAGE)],
]

/** The list that shows orders of this type. Points orders, and types without a list of their own, are the mall's. */
export function payOrderListRoute(orderType: PayOrderType | null | undefined, { pointOrder = false } = {}) {
  const own = pointOrder ? undefined : ORDER_LISTS.find(([holds]) => holds(orderType))
  return own?.[1] ?? route('/pages/order/list')
}

/** The cashier's query for a wallet top-up; `null` for a record that lacks one of its two ids. */
export function walletRechargePayParams(
  topUp: Pick<WalletRecharge, 'id' | 'rechargeOrderId' | 'payOrderId'>,
): CashierQuery | null {
  const [id, rechargeOrderId] = [topUp.payOrderId, topUp.id ?? topUp.rechargeOrderId]
  return id && rechargeOrderId ? { id, orderType: PayOrderType.WALLET_RECHARGE, rechargeOrderId } : null
}
