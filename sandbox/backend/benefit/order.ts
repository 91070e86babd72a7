import type { BenefitComputePayRequest, BenefitComputeStatus, BenefitOrder } from '@/tamsel/api/benefit'
import type { EnabledChannel } from '@/tamsel/api/pay/channel'
import { type Business, debit, freeze, release, shortageOf, spendFrozen } from '../assets/book'
import type { Member } from '../core/accounts'
import { type Call, defineArea, findById, refuse } from '../core/area'
import { nextId, type World, worldState } from '../core/world'
import { closeWhenDue, ORDER_TYPE, openPayOrder, serialNumber } from '../pay/ledger'
import { COUPON_STATUS, type HeldCoupon } from '../promotion/coupon'

export interface PaymentOption {
  id: number
  paymentMode: string
  cashPrice: number
  computeAmount: string
  channelCodes: EnabledChannel[]
}

export interface Purchase {
  productId: number
  productName: string
  skuName: string
}

export interface StoredBenefitOrder extends Purchase {
  id: number
  member: Member
  version: number
  createTime: number
  option: PaymentOption
  coupon?: HeldCoupon
  couponPrice: number
  payStatus: BenefitOrder['payStatus']
  computeStatus: BenefitComputeStatus
  payOrderId?: number
  /** The request that has paid it in compute; the same one again is answered as the first was. */
  paidBy?: string
}

const benefitOrders = worldState<StoredBenefitOrder[]>(() => [])

const change = (order: StoredBenefitOrder, changes: Partial<StoredBenefitOrder>) =>
  Object.assign(order, changes, { version: order.version + 1 })

const computeOf = ({ option }: StoredBenefitOrder) => ({ compute: option.computeAmount })

const businessOf = ({ id, createTime, productName }: StoredBenefitOrder): Business => ({
  bizType: 'BENEFIT_PAYMENT',
  name: '权益兑换',
  bizId: serialNumber('B', createTime, id),
  remark: productName,
  category: 'DEDUCTION',
})

function takeCompute(world: World, order: StoredBenefitOrder, take: typeof debit) {
  if (shortageOf(world, order.member, computeOf(order))) refuse(1030002001, '可用算力不足')
  take(world, order.member, computeOf(order), businessOf(order))
}

function markPaid(world: World, order: StoredBenefitOrder) {
  if (order.computeStatus === 'FROZEN') spendFrozen(world, order.member, computeOf(order), businessOf(order))
  return change(order, { payStatus: 'PAID', computeStatus: Number(order.option.computeAmount) ? 'SETTLED' : 'NONE' })
}

function close(world: World, order: StoredBenefitOrder, time: number) {
  const isFrozen = order.computeStatus === 'FROZEN'
  const business = { ...businessOf(order), bizType: 'BENEFIT_RETURN', name: '权益订单退回', time }
  if (isFrozen) release(world, order.member, computeOf(order), business)
  if (order.coupon) order.coupon.status = COUPON_STATUS.USABLE
  change(order, { payStatus: 'CLOSED', computeStatus: isFrozen ? 'RELEASED' : 'NONE' })
}

/** The compute part of a mixed price is frozen before its cash part can be paid. */
function awaitCash(world: World, order: StoredBenefitOrder) {
  const { member, option } = order
  if (Number(option.computeAmount)) {
    takeCompute(world, order, freeze)
    order.computeStatus = 'FROZEN'
  }
  const payOrder = openPayOrder(world, {
    member,
    orderType: ORDER_TYPE.BENEFIT,
    merchantOrderId: order.id,
    subject: order.productName,
    price: option.cashPrice - order.couponPrice,
    onPaid: () => markPaid(world, order),
    onClosed: time => close(world, order, time),
  })
  order.payOrderId = payOrder.id
  closeWhenDue(world, payOrder)
}

type Terms = Purchase & Pick<StoredBenefitOrder, 'member' | 'option' | 'coupon' | 'couponPrice'>

export function placeBenefitOrder(world: World, terms: Terms) {
  const order: StoredBenefitOrder = {
    ...terms,
    id: nextId(world),
    version: 1,
    createTime: world.now(),
    payStatus: 'UNPAID',
    computeStatus: 'NONE',
  }
  if (order.option.cashPrice) awaitCash(world, order)
  if (order.coupon) order.coupon.status = COUPON_STATUS.USED
  benefitOrders(world).unshift(order)
  return order
}

export function benefitOrderAnswer(order: StoredBenefitOrder): BenefitOrder {
  const { member, option, coupon, paidBy, ...fields } = order
  return {
    ...fields,
    orderNo: serialNumber('B', order.createTime, order.id),
    paymentMode: option.paymentMode,
    baseCashPrice: option.cashPrice,
    cashPrice: option.cashPrice - order.couponPrice,
    computeAmount: option.computeAmount,
    fulfillmentStatus: ({ UNPAID: 'NOT_STARTED', PAID: 'QUEUED', CLOSED: 'CLOSED' } as const)[order.payStatus],
    allowedActions: order.payStatus === 'UNPAID' ? [option.cashPrice ? 'PAY' : 'PAY_COMPUTE'] : [],
  }
}

const ordersOf = ({ world, member }: Call) => benefitOrders(world).filter(order => order.member === member)

const refuseUnknownOrder = () => refuse(1030002000, '权益订单不存在')

const ownOrder = (call: Call, id: unknown) => findById(ordersOf(call), id) ?? refuseUnknownOrder()

export default defineArea({
  operations: {
    'GET /benefit/order/get': call => benefitOrderAnswer(ownOrder(call, call.query.id)),

    'GET /benefit/order/get-by-pay-order': call =>
      benefitOrderAnswer(
        ordersOf(call).find(({ payOrderId }) => payOrderId === Number(call.query.payOrderId)) ?? refuseUnknownOrder(),
      ),

    'POST /benefit/order/pay-compute'(call: Call<BenefitComputePayRequest>) {
      const { id, version, requestId } = call.body
      const order = ownOrder(call, id)
      if (order.paidBy === requestId) return true
      if (order.version !== version || order.payStatus !== 'UNPAID' || order.option.cashPrice)
        refuse(1030002002, '订单状态已变化，请刷新后重试')
      takeCompute(call.world, order, debit)
      markPaid(call.world, order).paidBy = requestId
      return true
    },
  },
})
