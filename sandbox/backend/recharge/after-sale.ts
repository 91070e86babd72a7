/*
 * Handles after-sale tickets, which are stored on the order itself. A ticket is open until it has
 * an `updateTime`, and the status shown is derived from that field. Members open and read tickets;
 * the control closes one and can refund the order in the same step.
 */
import type { NewRechargeAfterSaleTicket, RechargeAfterSaleTicket } from '@/tamsel/api/recharge'
import { type Call, defineArea, pageOf, refuse } from '../core/area'
import { nextId } from '../core/world'
import { orderAnswer } from './answer'
import { type OrderName, orderNamed, ordersOf, ownOrder } from './history'
import { refundOrder, type StoredOrder, type Ticket } from './lifecycle'

const TICKET_STATUS = { OPEN: 10, CLOSED: 20 }

const hasOpenTicket = ({ ticket }: StoredOrder) => ticket && !ticket.updateTime

const ticketAnswer = ({ id, product }: StoredOrder, ticket: Ticket): RechargeAfterSaleTicket => ({
  video: '',
  ...ticket,
  orderNo: id,
  orderType: product.type,
  afterStatus: ticket.updateTime ? TICKET_STATUS.CLOSED : TICKET_STATUS.OPEN,
})

export default defineArea({
  operations: {
    /** An order has one ticket: a new one takes the place of a closed one. */
    'POST /recharge/user-order-after-sale/add'(call: Call<NewRechargeAfterSaleTicket>) {
      const { orderNo, reason, contact, video } = call.body
      const order = ownOrder(call, orderNo)
      if (!reason) refuse(400, '售后理由不能为空')
      // Payment is judged by `successTime` and not by the order's status, so a paid order
      // qualifies at any stage until it is refunded.
      if (!order.payOrder.successTime || order.refundTime) refuse(1020003000, '该订单当前不支持售后')
      if (hasOpenTicket(order)) refuse(1020003001, '该订单已有处理中的售后工单')
      order.ticket = { id: nextId(call.world), reason, contact, video, createTime: call.world.now() }
      return order.ticket.id
    },

    'GET /recharge/user-order-after-sale/list'({ world, member, query }) {
      const tickets = ordersOf(world, member).flatMap(order => (order.ticket ? ticketAnswer(order, order.ticket) : []))
      // Orders come sorted by their own age, but an old order can have a recent ticket, so the
      // tickets are sorted again by their creation.
      tickets.sort((a, b) => Number(b.createTime) - Number(a.createTime))
      return pageOf(tickets, query)
    },

    'GET /recharge/user-order-after-sale/query-by-order-no'(call) {
      const order = ownOrder(call, call.query.orderNo)
      const ticket = order.ticket ?? refuse(1020003002, '售后工单不存在')
      return { ...ticketAnswer(order, ticket), appRechargeUserOrderVO: orderAnswer(call.world, order) }
    },
  },

  controls: {
    closeRechargeTicket(world, { refund = false, ...name }: OrderName & { refund?: boolean }) {
      // Only orders with an open ticket are considered, and none found throws. The `?? {}` below
      // therefore only satisfies the type.
      const order = orderNamed(world, name, hasOpenTicket)
      const result = refund ? '已核实，未到账部分已原路退款' : '已核实，充值已到账'
      Object.assign(order.ticket ?? {}, { result, updateTime: world.now() })
      // The refund leaves a partly credited order what has arrived, but takes a credited one as
      // not arrived at all and pays it back in full. An order already refunded is left alone.
      if (refund) refundOrder(world, order, world.now())
      return orderAnswer(world, order)
    },
  },
})
