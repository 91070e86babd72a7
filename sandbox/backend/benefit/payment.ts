// A benefit order from its placing until it is paid or closed.
import { debit, freeze, release, shortageOf, spendFrozen } from '../assets/book'
import { refuse } from '../core/area'
import { nextId, type World, worldState } from '../core/world'
import { close as closePayOrder, closeWhenDue, ORDER_TYPE, openPayOrder } from '../pay/ledger'
import { COUPON_STATUS } from '../promotion/coupon'
import { startFulfilment } from './fulfilment'
import { businessOf, change, computeOf, type Purchase, returnOf, type StoredBenefitOrder } from './stored-order'

type Terms = Purchase & Pick<StoredBenefitOrder, 'member' | 'option' | 'coupon' | 'couponPrice'>

const TIME_TO_PAY_MS = 30 * 60_000

/** The newest first. */
export const placedOrders = worldState<StoredBenefitOrder[]>(() => [])

/**
 * `take` is `debit` for payment at once or `freeze` for a mixed price. The shortage is checked
 * first, so a refusal comes before any compute is taken.
 */
function takeCompute(world: World, order: StoredBenefitOrder, take: typeof debit) {
  if (shortageOf(world, order.member, computeOf(order))) refuse(1030002001, '可用算力不足')
  take(world, order.member, computeOf(order), businessOf(order))
}

function markPaid(world: World, order: StoredBenefitOrder, title: string) {
  // Has to read the status before `change` sets it to SETTLED. `payInCompute` has debited directly
  // and never passes through FROZEN, so its compute is not taken a second time.
  if (order.computeStatus === 'FROZEN') spendFrozen(world, order.member, computeOf(order), businessOf(order))
  const computeStatus = Number(order.option.computeAmount) ? 'SETTLED' : 'NONE'
  startFulfilment(world, change(order, { payStatus: 'PAID', computeStatus }, [title, world.now()]))
}

export function payInCompute(world: World, order: StoredBenefitOrder) {
  takeCompute(world, order, debit)
  markPaid(world, order, '算力支付成功，等待办理')
}

export function closeOrder(world: World, order: StoredBenefitOrder, closeReason: string, time = world.now()) {
  // Lets timers run out harmlessly: once the order is paid or closed, a later close changes
  // nothing, neither the coupon nor the frozen compute.
  if (order.payStatus !== 'UNPAID') return
  const isFrozen = order.computeStatus === 'FROZEN'
  if (isFrozen) release(world, order.member, computeOf(order), returnOf(order, time))
  if (order.coupon) order.coupon.status = COUPON_STATUS.USABLE
  const closed = { payStatus: 'CLOSED', fulfillmentStatus: 'CLOSED', closeReason } as const
  change(order, { ...closed, computeStatus: isFrozen ? 'RELEASED' : 'NONE' }, ['订单已关闭', time])
  // Comes after the status change, so if closing the pay order leads back here through `onClosed`,
  // the order is no longer UNPAID and the second pass ends at the first line.
  if (order.payOrder) closePayOrder(order.payOrder)
}

/** The compute part of a mixed price is frozen before its cash part can be paid. */
export function awaitCash(world: World, order: StoredBenefitOrder) {
  const { member, option } = order
  if (Number(option.computeAmount)) {
    // A shortage throws here, before any pay order is opened, and leaves the order as it was.
    takeCompute(world, order, freeze)
    // `markPaid` and `closeOrder` go by this mark to spend or release the frozen amount; without
    // it the compute would stay frozen.
    order.computeStatus = 'FROZEN'
  }
  order.payOrder = openPayOrder(world, {
    member,
    orderType: ORDER_TYPE.BENEFIT,
    merchantOrderId: order.id,
    subject: order.productName,
    price: option.cashPrice - order.couponPrice,
    // The pay order reports back through these two: payment starts the fulfilment, closing undoes
    // the freeze and frees the coupon.
    onPaid: () => markPaid(world, order, '支付成功'),
    onClosed: time => closeOrder(world, order, 'TIMEOUT', time),
  })
  closeWhenDue(world, order.payOrder)
  return order.payOrder
}

/**
 * `events` and `accepted` are new arrays for each order, as `change` and the request check add to
 * them in place.
 */
export const newOrder = (terms: Terms, id: number, createTime: number): StoredBenefitOrder => ({
  ...terms,
  id,
  createTime,
  version: 1,
  payStatus: 'UNPAID',
  computeStatus: 'NONE',
  fulfillmentStatus: 'NOT_STARTED',
  refundStatus: 'NONE',
  events: [{ id: 1, title: '订单已提交', createTime }],
  accepted: [],
})

export function placeBenefitOrder(world: World, terms: Terms) {
  const order = newOrder(terms, nextId(world), world.now())
  const due = order.createTime + TIME_TO_PAY_MS
  // A price without cash opens no pay order whose closing could end the order, so it gets its own
  // timer of 30 minutes.
  if (order.option.cashPrice) awaitCash(world, order)
  else world.at(due, () => closeOrder(world, order, 'TIMEOUT', due))
  // The coupon is used up and the order listed only after `awaitCash`. If that refuses for lack of
  // compute, the coupon stays usable and no order appears.
  if (order.coupon) order.coupon.status = COUPON_STATUS.USED
  placedOrders(world).unshift(order)
  return order
}
