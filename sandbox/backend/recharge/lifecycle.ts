// A top-up's life: unpaid → paid and under way → credited in full, in part or not at all → perhaps refunded.
import Big from 'big.js'
import type { RechargeOrderDetails } from '@/tamsel/api/recharge'
import { credit } from '../assets/book'
import type { Member } from '../core/accounts'
import type { World } from '../core/world'
import { businessOf, closeWhenDue, openPayOrder, refund, type StoredPayOrder } from '../pay/ledger'
import { ORDER_TYPE, type Product, priceInFen } from './product'

export const STATUS = {
  UNPAID: 0,
  RECHARGING: 10,
  FAILED: 20,
  CANCELLING: 30,
  CLOSED: 40,
  PARTLY_CREDITED: 90,
  CREDITED: 100,
  MANUAL_CHECK: 130,
}

export const DELIVERY_MS = 60_000
export const AUTO_REFUND_MS = 72 * 3_600_000

/** The cashier numbers the two kinds the other way round. */
const PAY_ORDER_TYPE = { [ORDER_TYPE.PHONE]: 1, [ORDER_TYPE.ELECTRICITY]: 2 }

/** By the account's last digit; every other one is credited in full. */
const ENDINGS: Record<string, number> = { 7: STATUS.PARTLY_CREDITED, 8: STATUS.FAILED, 9: STATUS.CANCELLING }

export interface Ticket {
  id: number
  reason: string
  contact: string
  video?: string
  createTime: number
  /** Both come when the ticket is closed. */
  result?: string
  updateTime?: number
}

export interface OrderTerms {
  id: number
  member: Member
  product: Product
  details: RechargeOrderDetails & { rechargeAccount: string }
  createTime: number
  clientRequestNo?: string
}

export interface StoredOrder extends OrderTerms {
  payOrder: StoredPayOrder
  orderStatus: number
  /** Yuan. */
  successPrice: number
  thirdTime?: number
  refundTime?: number
  ticket?: Ticket
}

export const isShort = ({ orderStatus }: StoredOrder) => [STATUS.FAILED, STATUS.PARTLY_CREDITED].includes(orderStatus)

/** The share of what was paid that a refund gives back. */
export const refundShare = ({ product, successPrice }: StoredOrder) =>
  Big(product.denomination).minus(successPrice).div(product.denomination)

/** Gives back what has not arrived, once. A "credited" order is refunded only when nothing arrived after all. */
export function refundOrder(world: World, order: StoredOrder, time: number) {
  if (order.refundTime) return
  order.refundTime = time
  if (order.orderStatus !== STATUS.PARTLY_CREDITED) {
    order.successPrice = 0
    if (order.orderStatus !== STATUS.CREDITED) Object.assign(order, { orderStatus: STATUS.FAILED, thirdTime: time })
    return refund(order.payOrder)
  }
  const { balance = 0, beans = 0, compute = 0 } = order.payOrder.payment?.taken ?? {}
  const part = (amount: Big.BigSource, decimals = 0) => refundShare(order).times(amount).round(decimals, Big.roundDown)
  const amounts = { balance: part(balance), beans: part(beans), compute: part(compute, 2) }
  credit(world, order.member, amounts, businessOf(order.payOrder, 'ORDER_REFUND', time))
}

/** The provider's word on a paid order. */
export function end(order: StoredOrder, orderStatus: number, time: number, credited = order.product.denomination / 2) {
  const arrived = { [STATUS.CREDITED]: order.product.denomination, [STATUS.PARTLY_CREDITED]: credited }
  Object.assign(order, { orderStatus, thirdTime: time, successPrice: arrived[orderStatus] ?? 0 })
}

export function refundWhenDue(world: World, order: StoredOrder) {
  const due = (order.thirdTime ?? 0) + AUTO_REFUND_MS
  world.at(due, () => isShort(order) && refundOrder(world, order, due))
}

function deliver(world: World, order: StoredOrder, time: number) {
  if (order.orderStatus !== STATUS.RECHARGING) return
  const ending = ENDINGS[order.details.rechargeAccount.slice(-1)] ?? STATUS.CREDITED
  const cannotBeCancelled = ending === STATUS.CANCELLING && order.product.type === ORDER_TYPE.ELECTRICITY
  end(order, cannotBeCancelled ? STATUS.CREDITED : ending, time)
  refundWhenDue(world, order)
}

export function openOrder(world: World, terms: OrderTerms) {
  const { id, member, product, createTime } = terms
  const payOrder = openPayOrder(world, {
    member,
    createTime,
    orderType: PAY_ORDER_TYPE[product.type],
    merchantOrderId: id,
    subject: product.name,
    price: priceInFen(product),
    onPaid({ successTime = world.now() }) {
      order.orderStatus = STATUS.RECHARGING
      world.at(successTime + DELIVERY_MS, () => deliver(world, order, successTime + DELIVERY_MS))
    },
    onClosed() {
      order.orderStatus = STATUS.CLOSED
    },
  })
  const order: StoredOrder = { ...terms, payOrder, orderStatus: STATUS.UNPAID, successPrice: 0 }
  return order
}

export function placeOrder(world: World, terms: OrderTerms) {
  const order = openOrder(world, terms)
  closeWhenDue(world, order.payOrder)
  return order
}
