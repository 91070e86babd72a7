// The orders that a member has, beginning with the seeded ones. Those move no money: it moved before the world began.
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import type { Id } from '@/tamsel/request'
import seeds from '../../data/recharge.json' with { type: 'json' }
import { type Member, memberNamed, memberState } from '../core/accounts'
import { type Call, findById, refuse } from '../core/area'
import { PICTURE_HOST } from '../core/hosts'
import { seeded } from '../core/seed'
import type { World } from '../core/world'
import { COMPUTE_FEE_RATE, computeFor } from '../pay/compute'
import { closeWhenDue, PAY_STATUS, REVIEW_STATUS } from '../pay/ledger'
import { DELIVERY_MS, end, openOrder, STATUS, type StoredOrder, type Ticket } from './lifecycle'
import { productOnSale } from './product'

/**
 * Keeps a seeded ticket's id apart from that of its order: order 5 would get ticket 100005.
 */
const TICKET_ID_OFFSET = 100_000
const TIME_TO_PAY_UP_MS = 40_000
const TIME_TO_REFUND_MS = 3_600_000

/**
 * A seed holds only what sets an order apart. The price comes from the product, and the times of
 * payment, delivery and refund are counted from `createTime`.
 */
interface OrderSeed {
  id: number
  productId: number
  to: keyof typeof seeds.recipients
  createTime: number
  orderStatus: number
  successPrice?: number
  channelCode?: PayChannelCode
  computeFen?: number
  refunded?: boolean
  ticket?: Omit<Ticket, 'id'>
}

/**
 * Writes the outcome of a payment straight into the pay order. Since `onPaid` is not called from
 * here, no delivery is scheduled, and nothing is taken from the member's assets.
 */
function replayPayment(order: StoredOrder, seed: OrderSeed) {
  const { payOrder } = order
  const { channelCode = 'alipay_app', computeFen = 0 } = seed
  // With a price of 4750 and a `computeFen` of 1000, the channel paid 3750.
  const channelPrice = payOrder.price - computeFen
  // The fee applies only when compute is the channel itself, not when it covers part of a price
  // paid by other means.
  const compute = computeFor(computeFen).times(channelCode === 'compute' ? 1 + COMPUTE_FEE_RATE : 1)
  const taken = { balance: channelCode === 'wallet' ? channelPrice : 0, beans: 0, compute: compute.toFixed() }
  payOrder.payment = { channelCode, channelPrice, computeDeductPrice: computeFen, taken }
  payOrder.status = seed.refunded ? PAY_STATUS.REFUNDED : PAY_STATUS.PAID
  payOrder.successTime = seed.createTime + TIME_TO_PAY_UP_MS

  // `end` fills in `successPrice` from the status: the full denomination if credited, the seed's
  // amount or else half if partly credited, and 0 otherwise.
  end(order, seed.orderStatus, payOrder.successTime + DELIVERY_MS, seed.successPrice)
  order.ticket = seed.ticket && { ...seed.ticket, id: seed.id + TICKET_ID_OFFSET }
  if (!seed.refunded) return
  // A refund that followed a ticket happened when the ticket was closed; any other came an hour
  // after payment.
  order.refundTime = seed.ticket?.updateTime ?? payOrder.successTime + TIME_TO_REFUND_MS
  // `end` may have set a full or half amount. A refunded seed without an amount means that nothing
  // arrived, and 0 makes `refundShare` give back everything.
  order.successPrice = seed.successPrice ?? 0
}

function replay(world: World, member: Member, seed: OrderSeed) {
  const { id, createTime, orderStatus } = seed
  const product = productOnSale(seed.productId)
  const order = openOrder(world, { id, member, product, createTime, details: seeds.recipients[seed.to] })
  // The stored status stays unpaid here. The pending proof is what makes the answer show manual
  // check.
  if (orderStatus === STATUS.MANUAL_CHECK) {
    order.payOrder.proof = {
      paymentProofUrl: `https://${PICTURE_HOST}/pay/collect-qr.png`,
      auditStatus: REVIEW_STATUS.PENDING,
      auditReason: '截图已识别，等待已监听流水匹配',
      paidAmount: order.payOrder.price,
      paidTime: createTime + TIME_TO_PAY_UP_MS,
    }
  } else if (orderStatus !== STATUS.UNPAID && orderStatus !== STATUS.CLOSED) {
    replayPayment(order, seed)
  }
  closeWhenDue(world, order.payOrder)
  return order
}

/** The newest first. */
export const ordersOf = memberState((world, member) =>
  seeded<OrderSeed[]>(world, member.id === seeds.memberId ? seeds.orders : [])
    .sort((a, b) => a.createTime - b.createTime)
    .map(seed => replay(world, member, seed))
    .reverse(),
)

/**
 * Looks only among the caller's orders, so another member's order number is refused like an
 * unknown one.
 */
export const ownOrder = ({ world, member }: Call, id: unknown) =>
  findById(ordersOf(world, member), id) ?? refuse(1020002000, '充值订单不存在')

export interface OrderName {
  memberId?: Id
  orderId?: Id
}

/** The order that a control names; without an id, the member's newest one that `fits`. */
export function orderNamed(world: World, { memberId, orderId }: OrderName, fits: (order: StoredOrder) => unknown) {
  // The filter runs before the search by id, so an order that exists but does not fit also ends in
  // the error below. The list is newest first, which makes the first match the newest one when no
  // id is given.
  const order = ordersOf(world, memberNamed(world, memberId))
    .filter(fits)
    .find(({ id }) => !orderId || id === Number(orderId))
  if (!order) throw new Error(`There is no top-up ${orderId ?? ''} in that state`)
  return order
}
