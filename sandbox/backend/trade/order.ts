/*
 * Answers a member's requests about their own orders and offers a control that ships one. Requests
 * start from visibleOrders, so a deleted order or another member's is simply not found. Those that
 * change an order go through orderIn, which refuses statuses from which the step is not allowed.
 * Cancelling acts on the pay order, while receiving and deleting write to the order itself.
 */
import type { OrderCount, TradeOrder } from '@/tamsel/api/trade/order'
import type { Id } from '@/tamsel/request'
import { memberNamed } from '../core/accounts'
import { type Call, defineArea, pageOf, refuse } from '../core/area'
import { close } from '../pay/ledger'
import { ordersOf } from './history'
import { LINE_AFTER_SALE, ORDER_STATUS, ship } from './lifecycle'
import { DELIVERY } from './quote'

/**
 * Deleting just sets a flag: the order stays in the member's history and is filtered out here.
 */
const visibleOrders = ({ world, member }: Call) => ordersOf(world, member).filter(({ deleted }) => !deleted)

const recordsOf = (call: Call) => visibleOrders(call).map(({ record }) => record)

export const ownOrder = (call: Call) =>
  visibleOrders(call).find(({ record }) => String(record.id) === call.query.id) ?? refuse(1011000011, '订单不存在')

/**
 * An unknown id is refused as not found before the status is looked at, so the given refusal
 * always concerns an order the member has.
 */
function orderIn(call: Call, statuses: number[], refusal: string) {
  const order = ownOrder(call)
  return statuses.includes(order.record.status) ? order : refuse(1011000012, refusal)
}

function countOrders(records: TradeOrder[]): OrderCount {
  const having = (status: number) => records.filter(record => record.status === status)
  // After-sales are counted by line, so an order with two lines being refunded adds 2.
  const lines = records.flatMap(({ items }) => items)
  return {
    unpaidCount: having(ORDER_STATUS.UNPAID).length,
    undeliveredCount: having(ORDER_STATUS.UNDELIVERED).length,
    deliveredCount: having(ORDER_STATUS.DELIVERED).length,
    uncommentedCount: having(ORDER_STATUS.RECEIVED).filter(({ commentStatus }) => !commentStatus).length,
    afterSaleCount: lines.filter(({ afterSaleStatus }) => afterSaleStatus === LINE_AFTER_SALE.REFUNDING).length,
  }
}

/**
 * Query values are text, so '0' has to match status 0. An absent filter lets everything pass.
 */
const passes = (filter: string | undefined, value: unknown) => filter === undefined || filter === String(value)

export default defineArea({
  operations: {
    'GET /trade/order/get-detail': call => ownOrder(call).record,

    'GET /trade/order/get-count': call => countOrders(recordsOf(call)),

    'GET /trade/order/page'(call) {
      const { query } = call
      const listed = recordsOf(call).filter(
        ({ status, commentStatus }) => passes(query.status, status) && passes(query.commentStatus, commentStatus),
      )
      return pageOf(listed, query)
    },

    // Cancelling and receiving may arrive twice; the second time finds the work done and succeeds.
    'DELETE /trade/order/cancel'(call) {
      const { payOrder } = orderIn(call, [ORDER_STATUS.UNPAID, ORDER_STATUS.CLOSED], '订单已支付，不能取消')
      // No status is set here. A repeated request calls close again on the same pay order, so
      // close must tolerate one that is closed already.
      if (payOrder) close(payOrder)
      return true
    },

    'PUT /trade/order/receive'(call) {
      const { record } = orderIn(call, [ORDER_STATUS.DELIVERED, ORDER_STATUS.RECEIVED], '订单尚未发货，不能确认收货')
      record.status = ORDER_STATUS.RECEIVED
      return true
    },

    'DELETE /trade/order/delete'(call) {
      orderIn(call, [ORDER_STATUS.CLOSED], '只有已关闭的订单可以删除').deleted = true
      return true
    },
  },

  controls: {
    /** Ships the paid order named, else the newest. A pickup order is handed over instead, and so received. */
    shipOrder(world, { id, memberId }: { id?: Id; memberId?: Id }) {
      // This searches the full history, deleted orders included, and takes the first match.
      // "Newest" therefore depends on ordersOf listing the newest first.
      const order = ordersOf(world, memberNamed(world, memberId)).find(
        ({ record }) => record.status === ORDER_STATUS.UNDELIVERED && (!id || record.id === Number(id)),
      )
      if (!order) throw new Error(`No order ${id ?? 'at all'} awaits shipment`)
      if (order.record.deliveryType === DELIVERY.PICK_UP) order.record.status = ORDER_STATUS.RECEIVED
      else ship(order, world.now())
      return order.record
    },
  },
})
