// The recharge pages open each other past the route table: each of them meets a visitor in its own way.
import { orderTypeOf, payOrderTypeOf } from '@/biz/recharge/kinds'
import { navigateTo, reportFailedMove } from '@/kit/pages'
import type { RechargeOrder } from '@/tamsel/api/recharge'
import { withQuery } from '@/tamsel/helper/query'
import { CASHIER_PAGE } from '@/tamsel/platform/pay/routes'
import type { Id } from '@/tamsel/request'
import { RECHARGE_PAGE } from '@/tamsel/router/paths'

export const CHECKOUT_PAGE = '/pages/recharge/confirm-order'

export const open = (path: string, query: object = {}) => navigateTo(withQuery(path, query)).catch(reportFailedMove)

export const openCentre = () => open(RECHARGE_PAGE)
export const openCheckout = () => open(CHECKOUT_PAGE)
export const openHistory = () => open('/pages/recharge/history')
export const openOrders = (orderType?: number) => open('/pages/recharge/order-list', { type: orderTypeOf(orderType) })
export const openOrder = (order: Id) => open('/pages/recharge/order-detail', { order })
export const openTickets = () => open('/pages/recharge/aftersale-list')
export const openTicket = (order: Id) => open('/pages/recharge/aftersale-detail', { order })
export const openApplication = (order: Id) => open('/pages/recharge/aftersale-apply', { order })

export const cashierUrl = ({ id, orderType, payOrderId }: Pick<RechargeOrder, 'id' | 'orderType' | 'payOrderId'>) =>
  withQuery(CASHIER_PAGE, { id: payOrderId, orderType: payOrderTypeOf(orderType), rechargeOrderId: id })
