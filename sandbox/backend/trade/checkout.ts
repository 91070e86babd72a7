/*
 * Turns a draft into a priced settlement or a stored order. Both requests go through settle, which
 * quotes the draft and checks goods, offers and group, so the confirm page and the order obey the
 * same rules. Creating then adds the checks on delivery, points and cart rows, and only after
 * these takes the rows out, opens the order, reserves what it uses and starts the closing of its
 * pay order.
 */
import type { SettlementProduct } from '@/tamsel/api/product/spu'
import type { OrderDraft, SettlementResult } from '@/tamsel/api/trade/order'
import { memberNamed } from '../core/accounts'
import { type Call, defineArea, findById, listOf, refuse } from '../core/area'
import { nextId, type World } from '../core/world'
import { addressesOf } from '../member/address'
import { closeWhenDue } from '../pay/ledger'
import { findSpu, type Goods } from '../product/catalogue'
import { rewardActivityOf } from '../promotion/activities'
import { cartRowOf, checkBuyable, removeCartRows } from './cart'
import { pickupStoreOf } from './delivery'
import { checkCanJoin } from './group'
import { ordersOf } from './history'
import { joiningOf, ORDER_STATUS, openOrder, reserve } from './lifecycle'
import type { Offer } from './offer'
import { DELIVERY, hasPromotion, type Quote, quoteDraft, SKU_PROMOTION, settlementItem, sumOf } from './quote'

/**
 * Adds up pieces, not orders, and counts unpaid orders too; a closed order frees its share of the
 * limit.
 */
function piecesBought(world: World, { member }: Quote, { activityId }: Offer) {
  const standing = ordersOf(world, member).filter(({ record }) => record.status !== ORDER_STATUS.CLOSED)
  const lines = standing.flatMap(({ quote }) => quote.lines)
  return sumOf(lines, ({ offer, count }) => (offer?.activityId === activityId ? count : 0))
}

function checkOffer(world: World, quote: Quote, offer: Offer) {
  const { isOpen, stocks, limitPerOrder, limitPerMember } = offer
  // The count spans all lines of the order and is held against each of the offer's stock counters.
  // A limit of 0 or none means no limit. With a member limit of 3 and 2 already bought, ordering 2
  // more makes 4 and is refused.
  const count = sumOf(quote.lines, line => line.count)
  if (!isOpen) refuse(1013008002, '不在活动时间内')
  if (stocks.some(({ stock }) => stock < count)) refuse(1013008003, '活动库存不足')
  if (limitPerOrder && count > limitPerOrder) refuse(1013008004, `每单限购 ${limitPerOrder} 件`)
  if (limitPerMember && count + piecesBought(world, quote, offer) > limitPerMember)
    refuse(1013008005, `每人限购 ${limitPerMember} 件`)
}

type DraftCall = Pick<Call<OrderDraft>, 'world' | 'member' | 'body'>

function addressOf({ world, member, body }: DraftCall) {
  const addresses = addressesOf(world, member)
  // Without a chosen address the default one serves for the quote, or none at all. An id that was
  // given must exist among the member's own addresses.
  if (!body.addressId) return addresses.find(({ defaultStatus }) => defaultStatus)
  return findById(addresses, body.addressId) ?? refuse(1004004000, '收货地址不存在')
}

function settle(call: DraftCall) {
  const { world, member, body } = call
  if (!body.items?.length) refuse(400, '请选择要购买的商品')
  const quote = quoteDraft(world, member, body, addressOf(call))
  // Each line is checked against stock separately, so two lines of the same SKU could slip
  // through: 2 and 2 would each pass with 3 in stock. Comparing the SKU objects refuses such a
  // draft.
  if (new Set(quote.lines.map(({ sku }) => sku)).size < quote.lines.length) refuse(400, '订单中有重复的商品')
  for (const line of quote.lines) {
    checkBuyable(line, line.count)
    if (line.offer) checkOffer(world, quote, line.offer)
  }
  checkCanJoin(world, joiningOf(quote))
  return quote
}

/**
 * Called when creating, not when settling, so a price can be shown before the member has filled in
 * the address or contact.
 */
function checkDelivery({ draft, lines }: Quote) {
  if (lines.some(({ spu }) => !spu.deliveryTypes.includes(draft.deliveryType)))
    refuse(1011003005, '商品不支持所选的配送方式')
  if (draft.deliveryType === DELIVERY.EXPRESS) {
    if (!draft.addressId) refuse(400, '请选择收货地址')
  } else {
    // Called for its refusal when the store doesn't exist; the store itself isn't needed here.
    pickupStoreOf(draft.pickUpStoreId)
    if (!draft.receiverName || !draft.receiverMobile) refuse(400, '请填写联系人或联系人电话')
  }
}

/** No request number guards this: the same draft twice makes two orders, unless it came from the cart. */
function create(call: DraftCall) {
  const { world, member, body } = call
  const quote = settle(call)
  checkDelivery(quote)
  if (quote.usePoint > member.user.point) refuse(1004008000, '积分不足')
  // Looks up every cart row the draft names and refuses if one has gone, which stops a second
  // order from the same rows. Items bought directly have no cartId and are skipped.
  const cartIds = body.items.flatMap(({ cartId }) => (cartId ? cartRowOf(world, member, cartId).id : []))

  const orders = ordersOf(world, member)
  // The changes start here, after the checks, so a draft refused above leaves the cart, the stock
  // and the order list as they were.
  removeCartRows(world, member, cartIds)
  const order = openOrder(world, quote, nextId(world))
  // Comes after openOrder because the points entry carries the order's number.
  reserve(world, order, 1)
  orders.unshift(order)
  // An order with nothing to pay has no pay order, so there is nothing to time out.
  if (order.payOrder) closeWhenDue(world, order.payOrder)
  return { id: order.record.id, payOrderId: order.record.payOrderId }
}

function settlementProduct({ world, viewer }: Call, spu: Goods): SettlementProduct {
  const skus = spu.skus.map(sku => {
    const { id, promotionType, promotionPrice, promotionId, promotionEndTime } = sku
    // A member price is shown only when there is a viewer; other running promotions are shown to
    // everyone. A SKU without one is still listed, with its id alone.
    const applies = hasPromotion(world, sku) && (viewer || promotionType !== SKU_PROMOTION.MEMBER)
    return applies ? { id, promotionType, promotionPrice, promotionId, promotionEndTime } : { id }
  })
  return { id: spu.id, skus, rewardActivity: rewardActivityOf(world, spu) }
}

export default defineArea({
  operations: {
    'GET /trade/order/settlement-product': call =>
      listOf(call.query.spuIds)
        .flatMap(id => findSpu(call.world, id) ?? [])
        .map(spu => settlementProduct(call, spu)),

    'POST /trade/order/settlement'(call: Call<OrderDraft>): SettlementResult {
      const { type, lines, price, usePoint, coupons, promotions, address = null } = settle(call)
      return { type, items: lines.map(settlementItem), price, usePoint, coupons, promotions, address }
    },

    'POST /trade/order/create': create,
  },

  controls: {
    /** Places an unpaid order for member 10001, as the confirm page would. */
    placeOrder(world, draft: OrderDraft) {
      const member = memberNamed(world)
      const { id } = create({ world, member, body: draft })
      // create puts the new order at the front, so index 0 is the one just placed. With nothing to
      // pay, the pay order's id and number are undefined.
      const payOrder = ordersOf(world, member)[0]?.payOrder
      return { id, payOrderId: payOrder?.id, payOrderNo: payOrder?.no }
    },
  },
})
