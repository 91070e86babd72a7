/*
 * Holds each member's orders and builds the first ones by replaying seeds. A seed goes through the
 * same quoting, opening, paying and shipping as a live order, with times set in the past, and
 * replayAftermath then lays the seeded outcome over it. The steps in replay depend on their order,
 * and reserve is left out on purpose of the stock rule stated there.
 */
import type { Address } from '@/tamsel/api/member/address'
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import type { OrderDraft } from '@/tamsel/api/trade/order'
import orderSeeds from '../../data/orders.json' with { type: 'json' }
import { type Member, memberSeed, memberState } from '../core/accounts'
import { findById, refuse } from '../core/area'
import { seeded } from '../core/seed'
import type { World } from '../core/world'
import { computeFor } from '../pay/compute'
import { closeWhenDue, markPaid, PAY_STATUS, type StoredPayOrder } from '../pay/ledger'
import { LINE_AFTER_SALE, ORDER_STATUS, openOrder, type StoredOrder, ship } from './lifecycle'
import { DELIVERY, quoteDraft, sumOf } from './quote'

interface OrderSeed extends Omit<OrderDraft, 'deliveryType' | 'pointStatus' | 'items'> {
  id: number
  memberId: number
  createTime: number
  status: number
  items: { skuId: number; count: number; afterSaleStatus?: number; afterSaleId?: number }[]
  paidWith?: PayChannelCode
  computeDeductPrice?: number
  commented?: boolean
}

const TIME_TAKEN_TO_PAY_MS = 47_000
/**
 * Counted from the order's creation, not from its payment: 73 minutes against 47 seconds.
 */
const TIME_TAKEN_TO_SHIP_MS = 4_380_000

function replayPayment(payOrder: StoredPayOrder, channelCode: PayChannelCode, seed: OrderSeed) {
  const { computeDeductPrice = 0 } = seed
  // The compute deduction pays part of the price and the channel the rest: of 10000 with 500
  // deducted, 9500 goes through the channel. Only the wallet records that as balance taken.
  const channelPrice = payOrder.price - computeDeductPrice
  const balance = channelCode === 'wallet' ? channelPrice : 0
  const taken = { balance, beans: 0, compute: computeFor(computeDeductPrice).toFixed() }
  // Set before markPaid, because the order's paid handler reads the channel's name from the
  // payment.
  payOrder.payment = { channelCode, channelPrice, computeDeductPrice, taken }
  markPaid(payOrder, seed.createTime + TIME_TAKEN_TO_PAY_MS)
}

function replayAftermath({ record, payOrder }: StoredOrder, { status, items, commented = false }: OrderSeed) {
  record.status = status
  record.commentStatus = commented
  // Seed items are matched to the order's lines by position, so both must be in the same order.
  // This brings in the after-sale status and id of each line.
  record.items = record.items.map((item, index) => ({ ...item, ...items[index], commentStatus: commented }))
  const refunded = record.items.filter(item => item.afterSaleStatus === LINE_AFTER_SALE.REFUNDED)
  // Only lines already refunded count, not those still under way: with lines of 3000 and 2000 and
  // the first refunded, the sum is 3000. The pay order gets the same figure so that the two agree.
  record.refundPrice = sumOf(refunded, item => item.payPrice)
  if (payOrder) payOrder.refundedPrice = record.refundPrice
}

/** The seeded stock and balances are those after these orders, so replaying one moves neither. */
function replay(world: World, member: Member, seed: OrderSeed) {
  // Read from the seeds, not from the member's present addresses, which may have been edited. A
  // seed without a matching address is replayed as a pick-up order.
  const address = findById(memberSeed<Address>(world, member, 'addresses'), seed.addressId)
  const draft = { ...seed, deliveryType: address ? DELIVERY.EXPRESS : DELIVERY.PICK_UP, pointStatus: false }
  const order = openOrder(world, quoteDraft(world, member, draft, address), seed.id, seed.createTime)
  const { payOrder } = order
  if (payOrder && seed.paidWith) replayPayment(payOrder, seed.paidWith, seed)
  // Pick-up orders are never shipped here, whatever their status, so they have no ship time.
  if (address && [ORDER_STATUS.DELIVERED, ORDER_STATUS.RECEIVED].includes(seed.status))
    ship(order, seed.createTime + TIME_TAKEN_TO_SHIP_MS)
  // Comes after paying and shipping, which set statuses of their own; run earlier, a received
  // order would end up as merely delivered.
  replayAftermath(order, seed)
  // Sets the status directly instead of closing through the handler, which would give back stock,
  // points and coupon that the replay never took.
  if (payOrder && seed.status === ORDER_STATUS.CLOSED) payOrder.status = PAY_STATUS.CLOSED
  if (payOrder) closeWhenDue(world, payOrder)
  return order
}

/** A member's orders, the newest first. */
export const ordersOf = memberState((world, member) =>
  seeded<OrderSeed[]>(world, orderSeeds)
    .filter(({ memberId }) => memberId === member.id)
    .map(seed => replay(world, member, seed)),
)

/**
 * Returns the stored line and its order, not copies, so what a caller changes on them stays
 * changed. Lines of other members are never searched.
 */
export function orderLineOf(world: World, member: Member, orderItemId: unknown) {
  for (const order of ordersOf(world, member)) {
    const line = findById(order.record.items, orderItemId)
    if (line) return { order, line }
  }
  return refuse(1011000010, '订单商品不存在')
}
