/*
 * Quotes parcel shipments and turns a quote into an order that waits for payment. A quote stores
 * its fares under a random token for the member, and pricing and ordering read those stored fares
 * instead of working them out again. An order keeps no status of its own: it is derived from the
 * linked pay order whenever it is needed. Coupons are tied to orders in the same way, being held
 * for as long as an order that uses them is not closed.
 */
import { randomUUID } from 'node:crypto'
import type { ExpressOrder, ExpressOrderPayload, ExpressQuote } from '@/tamsel/api/express'
import seeds from '../../data/parcels.json' with { type: 'json' }
import { memberState } from '../core/accounts'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import { nextId } from '../core/world'
import { close, closeWhenDue, openPayOrder, PAY_STATUS, type StoredPayOrder } from '../pay/ledger'
import { isUnderReview } from '../pay/personal-qr'
import { type Fare, faresFor } from './tariff'

const PARCEL_ORDER_TYPE = 5
/**
 * The app's configuration and the pay order share this value, so what the client is told agrees
 * with what the payment is opened with.
 */
const COMPUTE_MAX_RATE = 30
const QUOTE_HOLDS_MS = 15 * 60_000
/**
 * These three objects are compared by reference further down. statusOf must return them as they
 * are, since a copy with equal fields would fail those comparisons.
 */
const AWAITING_PAYMENT = { payStatus: 0, orderStatus: 0 }
const AWAITING_PICKUP = { payStatus: 10, orderStatus: 10 }
const CLOSED = { payStatus: 20, orderStatus: 40 }

type ShipmentCall = Call<ExpressOrderPayload>

interface ParcelOrder {
  id: number
  preOrderToken?: string
  couponId?: number
  payOrder: StoredPayOrder
}

/** The fares that each token stands for until it expires, and the orders, the newest first. */
const parcelsOf = memberState(() => ({
  quotes: new Map<string | undefined, { fares: Fare[]; expireTime: number }>(),
  orders: [] as ParcelOrder[],
}))

const ordersOf = ({ world, member }: Call) => parcelsOf(world, member).orders

/**
 * The search covers only the caller's own orders, so another member's order number is answered as
 * not existing.
 */
const ownOrder = (call: Call) => findById(ordersOf(call), call.query.orderNo) ?? refuse(1031002000, '寄件订单不存在')

/**
 * Any state of the pay order other than waiting or paid counts as closed.
 */
function statusOf({ payOrder: { status } }: ParcelOrder) {
  if (status === PAY_STATUS.WAITING) return AWAITING_PAYMENT
  return status === PAY_STATUS.PAID ? AWAITING_PICKUP : CLOSED
}

const orderAnswer = (order: ParcelOrder): ExpressOrder => ({
  id: order.id,
  ...statusOf(order),
  payOrderId: order.payOrder.id,
  paymentAmount: order.payOrder.price,
  payDeadlineTime: order.payOrder.expireTime,
  createTime: order.payOrder.createTime,
  personalQrReview: isUnderReview(order.payOrder),
})

function preOrder({ world, member, body }: ShipmentCall): ExpressQuote {
  const { serviceType, receiverCity, goodsWeight, goodsVolume } = body
  // The negated comparison also catches a weight that is no number, since NaN is not greater than
  // 0. The volume may be left blank, and the weight alone then decides the fare.
  if (!(Number(goodsWeight) > 0) || !/^(\d+(\.\d+)?)?$/.test(goodsVolume)) refuse(400, '物品重量或体积格式不正确')
  // A refused city is a regular answer with its reason, not an error. No token is issued, so
  // nothing can be ordered from it.
  const unavailableReason = (seeds.refusedCities as Record<string, string>)[receiverCity]
  if (unavailableReason) return { available: false, unavailableReason }

  const fares = faresFor(body)
  const preOrderToken = randomUUID()
  parcelsOf(world, member).quotes.set(preOrderToken, { fares, expireTime: world.now() + QUOTE_HOLDS_MS })
  // Fares are kept in fen and shown in yuan, so 1250 becomes 12.5. The item id is just the
  // position in this list, counted from 1.
  const offers = fares.map(({ code, name, selectable, fen }, index) => ({
    itemCode: code,
    itemId: index + 1,
    itemVersion: 1,
    serviceType,
    providerCode: code,
    providerName: name,
    estimatePrice: fen / 100,
    selectable,
  }))
  // The first offer is the cheapest because faresFor sorts by price. Changing that order would
  // change the deducted amount given here.
  const [cheapest] = offers
  const quote = { available: true, preOrderToken, serviceType, agentDeductedAmount: cheapest?.estimatePrice }
  if (receiverCity !== seeds.singleOfferCity) return { ...quote, serviceItemList: offers }
  return { ...quote, selectedItemCode: cheapest?.itemCode, selectedItemId: cheapest?.itemId, selectedItemVersion: 1 }
}

/** An order holds its coupon until it is closed. */
function couponsFor(call: Call, fen: number) {
  // Closing an order frees its coupon without a further step, because the hold is looked up afresh
  // each time.
  const isHeld = (id: number) => ordersOf(call).some(order => order.couponId === id && statusOf(order) !== CLOSED)
  return seeds.coupons
    .filter(({ id, memberId }) => memberId === call.member.id && !isHeld(id))
    .map(({ id, name, couponPrice, usePrice }) => {
      // The threshold is in fen and is itself enough: with 2000, a fare of 2000 matches and 1990
      // does not. A coupon that falls short stays in the list with its reason.
      const match = fen >= usePrice
      return { id, name, couponPrice, match, mismatchReason: match ? '' : `运费满${usePrice / 100}元可用` }
    })
}

/**
 * The coupon quote and the order both pass through here, so expiry, courier and coupon are checked
 * again when the order is placed.
 */
function price(call: ShipmentCall) {
  const { preOrderToken, itemCode, couponUserIds } = call.body
  const quoted = parcelsOf(call.world, call.member).quotes.get(preOrderToken)
  // A quote is already void at the exact moment of its expiry.
  if (!quoted || quoted.expireTime <= call.world.now()) refuse(1031001000, '报价已失效，请重新获取')
  const fare = quoted.fares.find(({ code, selectable }) => code === itemCode && selectable)
  if (!fare) refuse(1031001001, '该快递公司暂不可选')
  const coupons = couponsFor(call, fare.fen)
  // Only the first id is used. One that is unknown, belongs to another member or is held by an
  // open order is not among the coupons, and so meets the same refusal as one that does not match.
  const coupon = findById(coupons, couponUserIds[0])
  if (couponUserIds.length > 0 && !coupon?.match) refuse(1031001002, '优惠券不可用')
  const couponPrice = coupon?.couponPrice ?? 0
  // A fare of 2400 fen with a coupon of 500 leaves 1900 to pay. Without a coupon the full fare
  // stands.
  return { fare, couponId: coupon?.id, quote: { cashPrice: fare.fen - couponPrice, couponPrice, coupons } }
}

/** The request has no number of its own: the quote's token tells a repeat. */
function create(call: ShipmentCall) {
  const { world, member, body } = call
  // This must come before pricing. A repeat may arrive after the quote has expired, and its coupon
  // would count as held by the very order it created.
  const earlier = ordersOf(call).find(order => order.preOrderToken === body.preOrderToken)
  if (earlier) return earlier

  // Pricing may refuse, so it runs before a number is drawn or a pay order opened.
  const { fare, couponId, quote } = price(call)
  const id = nextId(world)
  const payOrder = openPayOrder(world, {
    member,
    orderType: PARCEL_ORDER_TYPE,
    merchantOrderId: id,
    subject: `${fare.name}运费（寄给${body.receiverName}）`,
    price: quote.cashPrice,
    createTime: world.now(),
    computeComboMaxRate: COMPUTE_MAX_RATE,
  })
  closeWhenDue(world, payOrder)
  const order = { id, preOrderToken: body.preOrderToken, couponId, payOrder }
  // Adding at the front keeps the newest order first, and the page relies on that because it does
  // not sort.
  ordersOf(call).unshift(order)
  return order
}

export default defineArea({
  operations: {
    'GET /express/config/app': () => ({ computeComboMaxRate: COMPUTE_MAX_RATE }),

    'POST /express/pre-order/create': preOrder,

    'POST /express/order/coupon-quote': (call: ShipmentCall) => price(call).quote,

    'POST /express/order/create': (call: ShipmentCall) => orderAnswer(create(call)),

    'GET /express/order/get': call => orderAnswer(ownOrder(call)),

    'GET /express/order/page': call => pageOf(ordersOf(call).map(orderAnswer), call.query),

    'GET /express/order/track'(call) {
      // The single tracking entry appears once the pay order has a success time. Until then the
      // list is empty.
      const { successTime } = ownOrder(call).payOrder
      return successTime ? [{ time: successTime, content: '已下单，等待快递员上门揽收' }] : []
    },

    'GET /express/order/cancel'(call) {
      const order = ownOrder(call)
      // A paid or already closed order is refused, so only an unpaid pay order is ever closed from
      // here.
      if (statusOf(order) !== AWAITING_PAYMENT) refuse(1031002001, '当前订单不能取消')
      close(order.payOrder)
      return true
    },
  },
})
