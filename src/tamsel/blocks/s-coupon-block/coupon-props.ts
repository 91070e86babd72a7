/*
 * Turns a coupon template into the texts and the count that a coupon face shows. `couponProps`
 * merges three independent parts: the discount, the period of use and the number left.
 */
import { type CouponTemplate, UNLIMITED_COUPONS } from '@/tamsel/api/promotion/coupon'
import { timeFormat } from '@/tamsel/helper/date'
import { COUPON_DISCOUNT_TYPE, COUPON_VALIDITY_TYPE, unknownCodeText } from '@/tamsel/mall/codes'
import { formatCouponAmount, formatDiscountPercent } from '@/tamsel/mall/coupon'

function discountOf({ discountType, usePrice, discountPrice, discountPercent }: CouponTemplate) {
  const threshold = `满${formatCouponAmount(usePrice)}元`
  if (discountType === COUPON_DISCOUNT_TYPE.REDUCE.type) {
    const value = formatCouponAmount(discountPrice)
    return { type: 'reduce', value, title: `${threshold},减${value}元` }
  }
  // Worked out before the type is checked, because an unknown type uses this title too.
  const value = formatDiscountPercent(discountPercent)
  const title = `${threshold},打${value}折`
  if (discountType === COUPON_DISCOUNT_TYPE.PERCENT.type) return { type: 'percent', value, title }
  return { type: unknownCodeText(discountType), value: unknownCodeText(discountType), title }
}

/**
 * The fixed dates count for one type and the day terms for the other; an unknown code is printed
 * as such.
 */
function validityOf({ validityType, validStartTime, validEndTime, fixedStartTerm, fixedEndTerm }: CouponTemplate) {
  switch (validityType) {
    case COUPON_VALIDITY_TYPE.FIXED_DATE.type:
      return `${timeFormat(validStartTime)} 至 ${timeFormat(validEndTime)}`
    case COUPON_VALIDITY_TYPE.AFTER_RECEIVE.type:
      return `领取后第 ${fixedStartTerm} - ${fixedEndTerm} 天内可用`
    default:
      return unknownCodeText(validityType)
  }
}

/**
 * The unlimited marker is passed through before subtracting. Otherwise 120 in total with 100 taken
 * leaves 20, and 121 taken gives 0, not -1.
 */
const surplusOf = ({ totalCount, takeCount }: CouponTemplate) =>
  totalCount === UNLIMITED_COUPONS ? UNLIMITED_COUPONS : Math.max(0, totalCount - takeCount)

/** What `su-coupon` prints for a template. */
export const couponProps = (template: CouponTemplate) => ({
  ...discountOf(template),
  sellBy: validityOf(template),
  surplus: surplusOf(template),
})
