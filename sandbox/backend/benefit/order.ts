import Big from 'big.js'
import type { BenefitComputePayRequest, BenefitComputeStatus, BenefitOrder } from '@/tamsel/api/benefit'
import type { EnabledChannel } from '@/tamsel/api/pay/channel'
import type { Member } from '../core/accounts'
import { type Call, defineArea, findById, refuse } from '../core/area'
import { nextId, type World, worldState } from '../core/world'
import { closeWhenDue, ORDER_TYPE, openPayOrder, serialNumber } from '../pay/ledger'
import { assetsOf, credit } from '../pay/wallet'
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

function takeCompute(member: Member, amount: string) {
  if (Big(assetsOf(member).compute).lt(amount)) refuse(1030002001, '可用算力不足')
  credit(member, { compute: `-${amount}` })
}

const markPaid = (order: StoredBenefitOrder) =>
  change(order, { payStatus: 'PAID', computeStatus: Number(order.option.computeAmount) ? 'SETTLED' : 'NONE' })

function close(order: StoredBenefitOrder) {
  const isFrozen = order.computeStatus === 'FROZEN'
  if (isFrozen) credit(order.member, { compute: order.option.computeAmount })
  if (order.coupon) order.coupon.status = COUPON_STATUS.USABLE
  change(order, { payStatus: 'CLOSED', computeStatus: isFrozen ? 'RELEASED' : 'NONE' })
}

/** The compute part of a mixed price is frozen before its cash part can be paid. */
function awaitCash(world: World, order: StoredBenefitOrder) {
  const { member, option } = order
  if (Number(option.computeAmount)) {
    takeCompute(member, option.computeAmount)
    order.computeStatus = 'FROZEN'
  }
  const payOrder = openPayOrder(world, {
    member,
    orderType: ORDER_TYPE.BENEFIT,
    merchantOrderId: order.id,
    subject: order.productName,
    price: option.cashPrice - order.couponPrice,
    onPaid: () => markPaid(order),
    onClosed: () => close(order),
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
      takeCompute(order.member, order.option.computeAmount)
      markPaid(order).paidBy = requestId
      return true
    },
  },
})
