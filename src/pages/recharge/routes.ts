// The recharge pages open each other past the route table: each of them meets a visitor in its own way.
import { orderTypeOf, payOrderTypeOf } from '@/biz/recharge/kinds'
import type { RechargeRepeatDraft } from '@/biz/recharge/repeat-draft'
import type { RechargeOrder } from '@/tamsel/api/recharge'
import { withQuery } from '@/tamsel/helper/query'
import { CASHIER_PAGE } from '@/tamsel/platform/pay/routes'
import type { Id } from '@/tamsel/request'
import { openPage } from '@/tamsel/router'
import { RECHARGE_PAGE } from '@/tamsel/router/paths'

export const CHECKOUT_PAGE = '/pages/recharge/confirm-order'

export const openCentre = (draft?: RechargeRepeatDraft) => openPage(RECHARGE_PAGE, {}, draft)
export const openCheckout = () => openPage(CHECKOUT_PAGE)
export const openHistory = () => openPage('/pages/recharge/history')
export const openOrders = (orderType?: number) =>
  openPage('/pages/recharge/order-list', { type: orderTypeOf(orderType) })
export const openOrder = (order: Id) => openPage('/pages/recharge/order-detail', { order })
export const openTickets = () => openPage('/pages/recharge/aftersale-list')
export const openTicket = (order: Id) => openPage('/pages/recharge/aftersale-detail', { order })
export const openApplication = (order: Id) => openPage('/pages/recharge/aftersale-apply', { order })

export const cashierUrl = ({ id, orderType, payOrderId }: Pick<RechargeOrder, 'id' | 'orderType' | 'payOrderId'>) =>
  withQuery(CASHIER_PAGE, { id: payOrderId, orderType: payOrderTypeOf(orderType), rechargeOrderId: id })
