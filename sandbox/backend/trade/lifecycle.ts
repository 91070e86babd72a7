/*
 * Carries an order from opening through payment and shipping to refund or closing. openOrder hands
 * the pay order handlers for being paid, closed or refunded, so those events drive the order's
 * status from the payment side. reserve is separate: checkout calls it to take stock, coupon and
 * points, and closeOrder calls it to give them back.
 */
import type { TradeOrder, TradeOrderItem } from '@/tamsel/api/trade/order'
import { move } from '../assets/book'
import type { World } from '../core/world'
import { channelName } from '../pay/channel'
import { ORDER_TYPE, openPayOrder, refund, refundPart, type StoredPayOrder, serialNumber } from '../pay/ledger'
import { sellStock } from '../product/catalogue'
import { COUPON_STATUS } from '../promotion/coupon'
import { takeGroupPlace } from './group'
import { ORDER_KIND } from './offer'
import { DELIVERY, type Quote, type QuoteLine, settlementItem, sumOf } from './quote'

export const ORDER_STATUS = { UNPAID: 0, UNDELIVERED: 10, DELIVERED: 20, RECEIVED: 30, CLOSED: 40 }
export const LINE_AFTER_SALE = { NONE: 0, REFUNDING: 10, REFUNDED: 20 }

const OWN_COMPUTE_RATE = 2

export interface StoredOrder {
  /** As the app is given it. */
  record: TradeOrder
  /**
   * Kept for the order's whole life, since closing gives back exactly the lines, coupon and points
   * found here.
   */
  quote: Quote
  /**
   * Absent when there was nothing to pay, so code that refunds must handle both cases.
   */
  payOrder?: StoredPayOrder
  shipTime?: number
  /** Hidden from its member, but still counted against limits. */
  deleted?: boolean
}

const POINTS_SPENT = { bizType: 'ORDER_POINTS', name: '积分兑换' }
const POINTS_RETURNED = { bizType: 'ORDER_POINTS_RETURN', name: '订单取消退回积分' }

/** Takes the stock, the coupon and the points that an order uses (1), or gives them back (-1). */
export function reserve(world: World, { quote, record }: StoredOrder, direction: 1 | -1, time?: number) {
  const { member, lines, coupon, usePoint } = quote
  for (const line of lines) {
    // Stock and offer counters move together. For 2 pieces with an offer counter at 10, direction
    // 1 leaves 8 and direction -1 brings it back to 10.
    sellStock(line, direction * line.count)
    for (const counter of line.offer?.stocks ?? []) counter.stock -= direction * line.count
  }
  if (coupon) coupon.status = direction > 0 ? COUPON_STATUS.USED : COUPON_STATUS.USABLE
  const business = { ...(direction > 0 ? POINTS_SPENT : POINTS_RETURNED), bizId: record.no, time }
  // The sign is reversed for points: using 200 books -200 on the member, and giving back books
  // +200.
  move(world, member, { available: { point: -direction * usePoint } }, business)
}

/**
 * The choice of delivery decides which half is filled: a parcel takes the address and no store,
 * while a pick-up takes the draft's contact and store even if an address was quoted.
 */
function receiverOf({ draft, address }: Quote) {
  const parcelAddress = draft.deliveryType === DELIVERY.EXPRESS ? address : undefined
  return {
    receiverName: parcelAddress?.name ?? draft.receiverName ?? '',
    receiverMobile: parcelAddress?.mobile ?? draft.receiverMobile ?? '',
    receiverAreaId: Number(parcelAddress?.areaId ?? 0),
    receiverAreaName: parcelAddress?.areaName ?? '',
    receiverDetailAddress: parcelAddress?.detailAddress ?? '',
    pickUpStoreId: parcelAddress ? null : draft.pickUpStoreId,
  }
}

function unpaidRecord(quote: Quote, id: number, createTime: number): TradeOrder {
  return {
    id,
    no: serialNumber('V', createTime, id),
    type: quote.type,
    status: ORDER_STATUS.UNPAID,
    payStatus: false,
    commentStatus: false,
    createTime,
    items: quote.lines.map((line, index) => ({
      id: id * 100 + index + 1,
      ...settlementItem(line),
      payPrice: line.payPrice,
      commentStatus: false,
      afterSaleStatus: LINE_AFTER_SALE.NONE,
    })),
    productCount: sumOf(quote.lines, line => line.count),
    ...quote.price,
    pointPrice: 0,
    refundPrice: 0,
    payOrderId: 0,
    deliveryType: quote.draft.deliveryType,
    ...receiverOf(quote),
  }
}

function markOrderPaid(world: World, order: StoredOrder) {
  const { record, quote, payOrder } = order
  record.status = ORDER_STATUS.UNDELIVERED
  record.payStatus = true
  // An order with nothing to pay has no success time and counts as paid when it was created.
  record.payTime = payOrder?.successTime ?? record.createTime
  record.payChannelName = payOrder?.payment && channelName(payOrder.payment.channelCode)
  // The last eight digits of the payment time in milliseconds: 1700000123456 gives 00123456.
  // Slicing text keeps the leading zeros.
  if (record.deliveryType === DELIVERY.PICK_UP) record.pickUpVerifyCode = String(record.payTime).slice(-8)
  // The place is taken on payment, so an unpaid order never fills up a group. If the group fails,
  // the handler refunds this order.
  if (record.type === ORDER_KIND.COMBINATION)
    record.combinationRecordId = takeGroupPlace(world, joiningOf(quote), record.id, () => refundOrder(world, order)).id
}

export const joiningOf = ({ member, draft }: Quote) => ({
  member,
  activityId: Number(draft.combinationActivityId),
  headId: draft.combinationHeadId,
})

function closeOrder(world: World, order: StoredOrder, time?: number) {
  const { record } = order
  record.status = ORDER_STATUS.CLOSED
  // Runs for refunds as well as for unpaid orders that close. A paid order is marked as refunded
  // in full, replacing any part refunds added before.
  if (record.payStatus) record.refundPrice = record.payPrice
  reserve(world, order, -1, time)
}

/**
 * With a pay order the refund goes through the ledger, whose onRefunded handler closes the order.
 * Without one it is closed here, and the status check keeps stock and points from being given back
 * twice.
 */
function refundOrder(world: World, order: StoredOrder) {
  if (order.payOrder) refund(order.payOrder)
  else if (order.record.status !== ORDER_STATUS.CLOSED) closeOrder(world, order)
}

/** With its last line the whole order is refunded, postage included, and closed. */
export function refundLine(world: World, order: StoredOrder, line: TradeOrderItem) {
  const { record, payOrder } = order
  // Marked first, so that the check below sees this line as refunded. With lines of 3000 and 2000,
  // the first refund adds 3000; the second finds every line done and refunds the order as a whole.
  line.afterSaleStatus = LINE_AFTER_SALE.REFUNDED
  if (record.items.every(item => item.afterSaleStatus === LINE_AFTER_SALE.REFUNDED)) return refundOrder(world, order)
  // The order's total grows only when the ledger reports the part refund as made, which keeps the
  // two in step.
  if (payOrder && refundPart(payOrder, line.payPrice)) record.refundPrice += line.payPrice
}

/**
 * The most of a line's price that compute may pay: 9900 at a rate of 15 gives 1485, rounded down.
 * Goods without a rate of their own give 0 here.
 */
const computeCapOf = ({ spu, payPrice }: QuoteLine) =>
  spu.computeComboMode === OWN_COMPUTE_RATE ? Math.floor((payPrice * Number(spu.computeComboRate)) / 100) : 0

/** An unpaid order follows its pay order from here on. With nothing to pay it has none, and is paid at once. */
export function openOrder(world: World, quote: Quote, id: number, createTime = world.now()) {
  const order: StoredOrder = { quote, record: unpaidRecord(quote, id, createTime) }
  // Returns before a pay order is made, so payOrderId stays 0 and none of the handlers below exist
  // for this order.
  if (quote.price.payPrice === 0) {
    markOrderPaid(world, order)
    return order
  }
  order.payOrder = openPayOrder(world, {
    member: quote.member,
    orderType: ORDER_TYPE.MALL,
    merchantOrderId: id,
    subject: quote.lines.map(({ spu }) => spu.name).join('、'),
    body: `共 ${order.record.productCount} 件商品`,
    price: quote.price.payPrice,
    createTime,
    computeComboMaxDeductPrice: quote.type === ORDER_KIND.POINT ? 0 : sumOf(quote.lines, computeCapOf),
    // The handlers hold the order itself, because markOrderPaid reads the payment time and channel
    // from the payOrder assigned to it below.
    onPaid: () => markOrderPaid(world, order),
    // Passes the closing time on to the points entry; a refund gives none.
    onClosed: time => closeOrder(world, order, time),
    onRefunded: () => closeOrder(world, order),
  })
  order.record.payOrderId = order.payOrder.id
  return order
}

/**
 * The time comes from the caller, so history can ship in the past. The parcel's tracks are all
 * reckoned from shipTime, and the parcel number is made from the last twelve characters of the
 * order number.
 */
export function ship(order: StoredOrder, time: number) {
  const { record } = order
  order.shipTime = time
  record.status = ORDER_STATUS.DELIVERED
  record.logisticsName = '青鸟速运'
  record.logisticsNo = `QN${record.no.slice(-12)}`
}
