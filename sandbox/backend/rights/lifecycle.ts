// A privilege order from its creation to its card secret or its recharge, and the orders that the world begins with.
import seeds from '../../data/privileges.json' with { type: 'json' }
import { type Member, memberNamed } from '../core/accounts'
import { seeded } from '../core/seed'
import { type World, worldState } from '../core/world'
import { close, closeWhenDue, openPayOrder, refund, type StoredPayOrder } from '../pay/ledger'
import { payOutside, sendSeededProof } from '../pay/replay'
import { nameOf, PRODUCT_TYPE, type Product, productNamed } from './catalogue'

export const COMPUTE_MAX_RATE = 10

const PRIVILEGE_ORDER_TYPE = 4
const STEP_MS = 10_000
const PAID_AFTER_MS = 60_000

export type OrderState = 'UNPAID' | 'CANCELLED' | 'RECHARGING' | 'DONE' | 'PARTLY_DONE' | 'FAILED' | 'REFUNDED'

interface Purchase {
  id: number
  member: Member
  product: Product
  rechargeAccount?: string
  clientRequestNo?: string
  createTime: number
}

export interface PrivilegeOrder extends Purchase {
  state: OrderState
  payOrder: StoredPayOrder
}

function nextState({ state, product }: PrivilegeOrder): OrderState | undefined {
  if (state === 'RECHARGING') return product.brand.ending ?? 'DONE'
  return state === 'FAILED' ? 'REFUNDED' : undefined
}

function enter(order: PrivilegeOrder, state: OrderState, time: number) {
  order.state = state
  if (state === 'REFUNDED') refund(order.payOrder)
  const next = nextState(order)
  if (next) order.payOrder.world.at(time + STEP_MS, () => enter(order, next, time + STEP_MS))
}

export function openOrder(world: World, purchase: Purchase) {
  const { id, member, product, createTime } = purchase
  const payOrder = openPayOrder(world, {
    member,
    orderType: PRIVILEGE_ORDER_TYPE,
    merchantOrderId: id,
    subject: nameOf(product),
    price: product.vipPrice,
    createTime,
    computeComboMaxRate: COMPUTE_MAX_RATE,
    onClosed: time => enter(order, 'CANCELLED', time),
  })
  const order: PrivilegeOrder = { ...purchase, state: 'UNPAID', payOrder }
  return order
}

/** A card is delivered with the payment itself: the result page reads its order only once. */
export function followPayment(world: World, order: PrivilegeOrder) {
  const paidState = order.product.type === PRODUCT_TYPE.CARD ? 'DONE' : 'RECHARGING'
  order.payOrder.onPaid = ({ successTime = world.now() }) => enter(order, paidState, successTime)
  closeWhenDue(world, order.payOrder)
}

type OrderSeed = Pick<PrivilegeOrder, 'id' | 'state' | 'createTime' | 'rechargeAccount'> & {
  memberId: number
  productId: number
  proofUrl?: string
}

/** A seeded order that was paid stays in its state, so that every tab has something to show. */
function replay(world: World, { memberId, productId, state, proofUrl, ...seed }: OrderSeed) {
  const order = openOrder(world, { ...seed, member: memberNamed(world, memberId), product: productNamed(productId) })
  const { payOrder } = order
  const paidTime = seed.createTime + PAID_AFTER_MS

  if (proofUrl) sendSeededProof(payOrder, proofUrl, paidTime)
  if (state === 'UNPAID') followPayment(world, order)
  else if (state === 'CANCELLED') close(payOrder)
  else payOutside(payOrder, paidTime)
  if (state === 'REFUNDED') refund(payOrder)
  order.state = state
  return order
}

/** Everybody's, the newest first. */
export const privilegeOrders = worldState(world =>
  seeded<OrderSeed[]>(world, seeds.orders).map(seed => replay(world, seed)),
)
