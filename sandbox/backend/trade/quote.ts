/*
 * Prices a draft: the goods, their discounts, the freight and the points. quoteDraft builds a
 * QuoteLine per item and then passes the same lines through SKU promotions, rewards and the
 * coupon, each of which lowers payPrice in place through takeOff. The order of these steps
 * therefore changes the result, as each works on what the one before left. Freight goes by the
 * total before discounts.
 */
import type { Address } from '@/tamsel/api/member/address'
import type {
  OrderDraft,
  OrderDraftItem,
  OrderPrice,
  SettlementCoupon,
  SettlementItem,
  SettlementPromotion,
} from '@/tamsel/api/trade/order'
import type { Member } from '../core/accounts'
import { findById, refuse } from '../core/area'
import type { World } from '../core/world'
import type { GoodsLine } from '../product/catalogue'
import { rewardActivityOf } from '../promotion/activities'
import { COUPON_STATUS, couponCovers, couponSaving, couponsOf, type HeldCoupon } from '../promotion/coupon'
import { goodsLineOf } from './cart'
import { type Offer, ORDER_KIND, offerOf } from './offer'

export const DELIVERY = { EXPRESS: 1, PICK_UP: 2 }
export const SKU_PROMOTION = { LIMITED_TIME: 4, MEMBER: 6 }

/**
 * Amounts are in fen. Area ids that begin with warehouseProvince pay the near rate.
 */
const FREIGHT = { freeFrom: 9900, warehouseProvince: '11', near: 600, far: 1000 }

export interface QuoteLine extends GoodsLine {
  count: number
  offer?: Offer
  /** Of one piece, before any discount. */
  price: number
  /** Of the whole line; each discount lowers it in turn. */
  payPrice: number
}

/** A draft with its prices. Making one checks nothing but the coupon, and changes nothing. */
export interface Quote {
  member: Member
  draft: OrderDraft
  address?: Address
  /**
   * The kind of the whole order, one of ORDER_KIND.
   */
  type: number
  lines: QuoteLine[]
  price: OrderPrice
  usePoint: number
  promotions: SettlementPromotion[]
  coupons: SettlementCoupon[]
  coupon?: HeldCoupon
}

/**
 * An empty list gives 0.
 */
export const sumOf = <Item>(items: readonly Item[], amount: (item: Item) => number) =>
  items.reduce((sum, item) => sum + amount(item), 0)

const payPriceOf = (lines: QuoteLine[]) => sumOf(lines, line => line.payPrice)

/** Shares an amount out among the lines by their prices, to the fen and never below 0. Answers what was taken off. */
function takeOff(lines: QuoteLine[], amount: number) {
  // base is the price of the lines not yet served and left the amount not yet shared. Taking 100
  // off three lines of 300 gives 33 (100 × 300 / 900), then 34 (67 × 300 / 600, rounded), then the
  // remaining 33. The last priced line takes exactly what is left, so no fen is lost to rounding.
  let base = payPriceOf(lines)
  const taken = Math.min(amount, base)
  let left = taken
  for (const line of lines) {
    // With base at 0 the lines left cost nothing. The check makes their share 0 instead of
    // dividing by zero, which would put NaN in payPrice.
    const share = base && Math.round((left * line.payPrice) / base)
    base -= line.payPrice
    left -= share
    line.payPrice -= share
  }
  return taken
}

/**
 * A promotion without an end time does not run out, and one that ends at this very moment is over.
 */
export const hasPromotion = (world: World, { promotionPrice, promotionEndTime }: GoodsLine['sku']) =>
  Boolean(promotionPrice) && (!promotionEndTime || promotionEndTime > world.now())

/**
 * Besides listing the promotions, this lowers each matching line's payPrice. Headphones at 47900
 * with a promotion price of 45900 lose 2000 a piece.
 */
function applySkuPromotions(world: World, lines: QuoteLine[], type: number): SettlementPromotion[] {
  return lines
    .filter(({ sku }) => sku.promotionType === type && hasPromotion(world, sku))
    .map(line => ({
      id: line.sku.id,
      name: type === SKU_PROMOTION.MEMBER ? '会员价' : '限时折扣',
      description: line.spu.name,
      discountPrice: takeOff([line], (line.price - Number(line.sku.promotionPrice)) * line.count),
    }))
}

function applyRewards(world: World, lines: QuoteLine[]) {
  // The set makes an activity that covers several lines count once. It compares by identity, as
  // does the filter below, so rewardActivityOf must return the same object for the same activity.
  const rewards = new Set(lines.flatMap(({ spu }) => rewardActivityOf(world, spu) ?? []))
  return [...rewards].flatMap(reward => {
    const covered = lines.filter(({ spu }) => rewardActivityOf(world, spu) === reward)
    // Pieces or money, by the activity's condition. The money is what is left after the SKU
    // promotions and any reward applied before this one.
    const reached = reward.conditionType === 'COUNT' ? sumOf(covered, line => line.count) : payPriceOf(covered)
    // Takes the last rule within reach, which is the highest provided that the rules are listed by
    // rising limit.
    const rule = reward.rules.filter(({ limit }) => limit <= reached).at(-1)
    if (!rule) return []
    const discountPrice = takeOff(covered, rule.discountPrice)
    return {
      id: reward.id,
      name: reward.title,
      description: rule.description,
      discountPrice,
      freeDelivery: rule.freeDelivery,
    }
  })
}

const linesUnder = (coupon: HeldCoupon, lines: QuoteLine[]) => lines.filter(({ spu }) => couponCovers(coupon, spu))

function judgeCoupon(world: World, coupon: HeldCoupon, lines: QuoteLine[]): SettlementCoupon {
  const mismatch = (mismatchReason: string) => ({ ...coupon, match: false, mismatchReason })
  const covered = linesUnder(coupon, lines)
  // Measured on prices already reduced by promotions, so a discount can bring a coupon below its
  // minimum.
  const missing = coupon.usePrice - payPriceOf(covered)
  if (coupon.validStartTime > world.now()) return mismatch('优惠券还未到使用时间')
  // This must come before the check for a missing amount. With nothing covered, the whole minimum
  // would be missing, and the member would be told to spend more on goods the coupon does not
  // cover.
  if (!covered.length) return mismatch('订单中没有适用的商品')
  if (missing > 0) return mismatch(`还差 ${(missing / 100).toFixed(2)} 元可用`)
  return { ...coupon, match: true }
}

function applyCoupon(coupon: HeldCoupon, lines: QuoteLine[]) {
  const covered = linesUnder(coupon, lines)
  return takeOff(covered, couponSaving(coupon, payPriceOf(covered)))
}

/**
 * Refuses with the reason found when judging, or with a general one when the coupon is not among
 * the usable ones. Activity orders have no usable coupons, so naming one there is refused. The
 * result is the held coupon itself, not the judged copy.
 */
function chosenCoupon(usable: HeldCoupon[], judged: SettlementCoupon[], { couponId }: OrderDraft) {
  if (!couponId) return
  const verdict = findById(judged, couponId)
  if (!verdict?.match) refuse(1013005003, verdict?.mismatchReason ?? '优惠券不可用')
  return findById(usable, couponId)
}

function freight(totalPrice: number, address: Address | undefined) {
  // Exactly 9900 already ships free. Without an address the near rate is assumed.
  if (totalPrice >= FREIGHT.freeFrom) return 0
  return !address || String(address.areaId).startsWith(FREIGHT.warehouseProvince) ? FREIGHT.near : FREIGHT.far
}

function quoteLine(world: World, draft: OrderDraft, { skuId, count }: OrderDraftItem): QuoteLine {
  const goods = goodsLineOf(world, skuId)
  const offer = offerOf(world, draft, skuId)
  // An offer's price replaces the SKU's own, even when it is 0.
  const price = offer?.price ?? goods.sku.price
  return { ...goods, count, offer, price, payPrice: price * count }
}

/** Reduced prices come first, then reward activities, then the coupon. Activity orders take none of them and ship free. */
export function quoteDraft(world: World, member: Member, draft: OrderDraft, address?: Address): Quote {
  const lines = draft.items.map(item => quoteLine(world, draft, item))
  // The activity ids belong to the draft as a whole, so its lines share one kind and the first
  // speaks for them. A draft without items counts as normal.
  const type = lines[0]?.offer?.type ?? ORDER_KIND.NORMAL
  const isNormal = type === ORDER_KIND.NORMAL
  // Has to be read before the promotions run, because they lower the payPrice it adds up.
  const totalPrice = payPriceOf(lines)

  // An empty list makes the promotion steps below do nothing, so activity prices stay as they are.
  const discountable = isNormal ? lines : []
  const memberPrices = applySkuPromotions(world, discountable, SKU_PROMOTION.MEMBER)
  const reducedPrices = applySkuPromotions(world, discountable, SKU_PROMOTION.LIMITED_TIME)
  const rewards = applyRewards(world, discountable)
  // Member prices are left out, as they are reported in vipPrice and not in discountPrice.
  const promotions = [...reducedPrices, ...rewards]

  const usable = isNormal ? couponsOf(world, member).filter(({ status }) => status === COUPON_STATUS.USABLE) : []
  // Every coupon is judged before the chosen one is applied. Afterwards the lines would cost less,
  // and the chosen coupon could seem to miss its own minimum.
  const coupons = usable.map(coupon => judgeCoupon(world, coupon, lines))
  const coupon = chosenCoupon(usable, coupons, draft)
  const couponPrice = coupon ? applyCoupon(coupon, lines) : 0

  const shipsFree = !isNormal || draft.deliveryType === DELIVERY.PICK_UP || rewards.some(reward => reward.freeDelivery)
  const deliveryPrice = shipsFree ? 0 : freight(totalPrice, address)

  // The parts add up: for headphones with coupon 701, 47900 - 2000 (vipPrice) - 3000 (couponPrice)
  // + 0 freight gives a payPrice of 42900.
  const price = {
    totalPrice,
    deliveryPrice,
    couponPrice,
    discountPrice: sumOf(promotions, promotion => promotion.discountPrice),
    vipPrice: sumOf(memberPrices, promotion => promotion.discountPrice),
    payPrice: payPriceOf(lines) + deliveryPrice,
  }
  const usePoint = sumOf(lines, ({ offer, count }) => (offer?.point ?? 0) * count)
  return { member, draft, address, type, lines, price, usePoint, promotions, coupons, coupon }
}

export const settlementItem = ({ spu, sku, price, count }: QuoteLine): SettlementItem => ({
  skuId: sku.id,
  spuId: spu.id,
  spuName: spu.name,
  picUrl: sku.picUrl,
  properties: sku.properties,
  price,
  count,
})
