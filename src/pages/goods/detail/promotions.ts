/*
 * Works out what a goods page says about its promotions. Settlement's promotions are first merged
 * into the SKUs, and the cheapest reduced one is then picked from those same objects. The tags are
 * built apart from this, from the first coupon and the reward rules.
 */
import type { GoodsSku, SettlementProduct, SettlementReward } from '@/tamsel/api/product/spu'
import type { CouponTemplate } from '@/tamsel/api/promotion/coupon'
import { sameId } from '@/tamsel/helper/id'
import { COUPON_DISCOUNT_TYPE } from '@/tamsel/mall/codes'
import { formatCouponAmount, formatDiscountPercent } from '@/tamsel/mall/coupon'
import { rewardActivityRuleTexts } from '@/tamsel/mall/promotion'

/**
 * Counts the coupon and the rules together: with a coupon, two rules fit, without one, three.
 */
const MOST_TAGS = 3

export interface GoodsOffers {
  couponInfo: CouponTemplate[]
  rewardActivity?: SettlementReward
}

function couponTag({ usePrice, discountType, discountPrice, discountPercent }: CouponTemplate) {
  const gain =
    discountType === COUPON_DISCOUNT_TYPE.REDUCE.type
      ? `减${formatCouponAmount(discountPrice)}元`
      : `打${formatDiscountPercent(discountPercent)}折`
  return `[劵]满${formatCouponAmount(usePrice)}元${gain}`
}

/** The first coupon, then as many reward rules as there is room for. */
export const promotionTags = ({ couponInfo, rewardActivity }: GoodsOffers) =>
  [...couponInfo.slice(0, 1).map(couponTag), ...rewardActivityRuleTexts(rewardActivity)].slice(0, MOST_TAGS)

/** Writes settlement's promotions onto the SKUs that it names. */
export function mergeSkuPromotions(skus: readonly GoodsSku[], settled: SettlementProduct['skus']) {
  // Changes the given SKUs in place. A field that settlement leaves undefined overwrites the old
  // value, so a promotion that has ended does not linger.
  for (const { id, promotionType, promotionPrice, promotionId, promotionEndTime } of settled) {
    const sku = skus.find(other => sameId(other.id, id))
    if (sku) Object.assign(sku, { promotionType, promotionPrice, promotionId, promotionEndTime })
  }
}

/** The reduced SKU in stock that costs least; of equals, the last. */
export function cheapestReducedSku<Sku extends Pick<GoodsSku, 'stock' | 'promotionPrice'>>(skus: readonly Sku[]) {
  const reduced = skus.filter(({ stock, promotionPrice }) => stock > 0 && (promotionPrice ?? 0) > 0)
  // With nothing reduced this is Infinity, and the filter below then finds nothing and gives
  // undefined.
  const lowest = Math.min(...reduced.map(({ promotionPrice }) => promotionPrice ?? 0))
  return reduced.filter(({ promotionPrice }) => promotionPrice === lowest).at(-1)
}
