import Big from 'big.js'
import dayjs from 'dayjs'
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import type { Id } from '@/tamsel/request'
import { type Business, credit, freeze, release, spendFrozen } from '../assets/book'
import type { Member } from '../core/accounts'
import { type Call, findById, refuse } from '../core/area'
import { nextId, type World, worldState } from '../core/world'
import { appOfOrderType, type PayApp } from './channel'
import type { Assets } from './wallet'

export const PAY_STATUS = { WAITING: 0, PAID: 10, REFUNDED: 20, CLOSED: 30 }
export const REVIEW_STATUS = { PENDING: 10, APPROVED: 20, REJECTED: 30 }
export const ORDER_TYPE = { MALL: 11, BENEFIT: 15, WALLET_RECHARGE: 20 }

const TIME_TO_PAY_MS = 30 * 60_000

/** The way in which a pay order is being paid, or was. */
export interface Payment {
  channelCode: PayChannelCode
  /** What is left for the channel after beans or compute. */
  channelPrice: number
  computeDeductPrice: number
  /** Taken from the member at submit. It goes back when the payment is replaced, closed or refunded. */
  taken: Assets
}

export interface Proof {
  paymentProofUrl: string
  auditStatus: number
  auditMode?: 'AUTO' | 'MANUAL'
  auditReason: string
  paidAmount: number
  paidTime: number
  balanceRefunded?: boolean
  computeRefunded?: boolean
}

export interface PayOrderTerms {
  member: Member
  orderType: number
  merchantOrderId: Id
  subject: string
  body?: string
  price: number
  createTime?: number
  expiresInMs?: number
  computeComboMaxRate?: number
  computeComboMaxDeductPrice?: number
  computeComboMinDeductPrice?: number
  /** The business order behind the pay order hears of each end once. */
  onPaid?: (payOrder: StoredPayOrder) => void
  onClosed?: (time: number) => void
  onRefunded?: () => void
}

export interface StoredPayOrder extends PayOrderTerms {
  world: World
  id: number
  no: string
  app: PayApp
  status: number
  expireTime: number
  successTime?: number
  payment?: Payment
  /** What stays frozen until the pay order is paid or closed. */
  held?: Assets
  proof?: Proof
  /** How much of `price` has gone back in parts. */
  refundedPrice?: number
}

/** The newest first. */
export const payOrders = worldState<StoredPayOrder[]>(() => [])

export const serialNumber = (prefix: string, time: number, id: number) =>
  `${prefix}${dayjs(time).format('YYYYMMDDHHmmss')}${id}`

export function openPayOrder(world: World, terms: PayOrderTerms) {
  const { orderType, createTime = world.now(), expiresInMs = TIME_TO_PAY_MS } = terms
  const app = appOfOrderType(world, orderType)
  if (!app) throw new Error(`No pay app takes orders of type ${orderType}`)
  const id = nextId(world)
  const no = serialNumber('P', createTime, id)
  const payOrder: StoredPayOrder = {
    ...terms,
    world,
    id,
    no,
    app,
    status: PAY_STATUS.WAITING,
    expireTime: createTime + expiresInMs,
  }
  payOrders(world).unshift(payOrder)
  return payOrder
}

export const closeWhenDue = (world: World, payOrder: StoredPayOrder) =>
  world.at(payOrder.expireTime, () => close(payOrder))

const BUSINESS_NAMES = {
  ORDER_PAYMENT: '订单支付',
  ORDER_PAYMENT_RETURN: '未支付订单退回',
  ORDER_REFUND: '订单退款',
  LATE_PAYMENT: '超时付款转入余额',
  WALLET_RECHARGE: '余额充值',
  WALLET_RECHARGE_REFUND: '充值退款',
}

/** How a movement for this pay order reads in the member's ledger. */
export const businessOf = (
  payOrder: StoredPayOrder,
  bizType: keyof typeof BUSINESS_NAMES,
  time?: number,
): Business => ({
  bizType,
  name: BUSINESS_NAMES[bizType],
  bizId: payOrder.no,
  remark: payOrder.subject,
  category: 'DEDUCTION',
  time,
})

function endHold(payOrder: StoredPayOrder, end: typeof release, business: Business) {
  end(payOrder.world, payOrder.member, payOrder.held ?? {}, business)
  payOrder.held = undefined
}

/** Freezes the member's share of a payment in place of what an earlier attempt froze. */
export function hold(payOrder: StoredPayOrder, assets: Assets) {
  endHold(payOrder, release, businessOf(payOrder, 'ORDER_PAYMENT_RETURN'))
  freeze(payOrder.world, payOrder.member, assets, businessOf(payOrder, 'ORDER_PAYMENT'))
  payOrder.held = assets
}

/** Moves the pay order on if it stands at `from`, and says whether it did: this is what makes each step happen once. */
function advance(payOrder: StoredPayOrder, from: number, to: number) {
  if (payOrder.status !== from) return false
  payOrder.status = to
  return true
}

export function markPaid(payOrder: StoredPayOrder, time: number) {
  if (!advance(payOrder, PAY_STATUS.WAITING, PAY_STATUS.PAID)) return
  payOrder.successTime = time
  endHold(payOrder, spendFrozen, businessOf(payOrder, 'ORDER_PAYMENT', time))
  payOrder.onPaid?.(payOrder)
}

export function close(payOrder: StoredPayOrder) {
  if (!advance(payOrder, PAY_STATUS.WAITING, PAY_STATUS.CLOSED)) return
  const time = Math.min(payOrder.world.now(), payOrder.expireTime)
  endHold(payOrder, release, businessOf(payOrder, 'ORDER_PAYMENT_RETURN', time))
  payOrder.onClosed?.(time)
}

/** Gives back the share of what was taken from the member that so much of the price stands for. */
function giveBack(payOrder: StoredPayOrder, fen: number) {
  const { balance = 0, beans = 0, compute = 0 } = payOrder.payment?.taken ?? {}
  const from = payOrder.refundedPrice ?? 0
  const upTo = (amount: Big.BigSource, price: number, decimals: number) =>
    Big(amount).times(price).div(payOrder.price).round(decimals)
  // As a difference, so that the rounded parts add up to the whole.
  const share = (amount: Big.BigSource, decimals = 0) =>
    upTo(amount, from + fen, decimals).minus(upTo(amount, from, decimals))
  const amounts = { balance: share(balance), beans: share(beans), compute: share(compute, 8) }
  credit(payOrder.world, payOrder.member, amounts, businessOf(payOrder, 'ORDER_REFUND'))
  payOrder.refundedPrice = from + fen
}

/** Says whether there was a payment to refund from. */
export function refundPart(payOrder: StoredPayOrder, fen: number) {
  const isPaid = payOrder.status === PAY_STATUS.PAID
  if (isPaid) giveBack(payOrder, fen)
  return isPaid
}

export function refund(payOrder: StoredPayOrder) {
  if (!advance(payOrder, PAY_STATUS.PAID, PAY_STATUS.REFUNDED)) return
  if (payOrder.price > 0) giveBack(payOrder, payOrder.price - (payOrder.refundedPrice ?? 0))
  payOrder.onRefunded?.()
}

export const payOrdersOf = (world: World, member: Member) =>
  payOrders(world).filter(payOrder => payOrder.member === member)

export const refuseUnknownPayOrder = () => refuse(1007002000, '支付订单不存在')

export const ownPayOrder = ({ world, member }: Call, id: unknown) =>
  findById(payOrdersOf(world, member), id) ?? refuseUnknownPayOrder()

/** The pay order that a control names by id or number; without a name, the newest one that `fits`. */
export function payOrderNamed(world: World, name: Id | undefined, fits: (payOrder: StoredPayOrder) => unknown) {
  const payOrder = payOrders(world).find(name ? ({ id, no }) => id === Number(name) || no === name : fits)
  if (!payOrder) throw new Error(`There is no pay order ${name ?? 'in that state'}`)
  return payOrder
}
