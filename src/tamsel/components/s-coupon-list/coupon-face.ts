import type { CouponTerms } from '@/tamsel/api/promotion/coupon'
import { timeFormat } from '@/tamsel/helper/date'
import { COUPON_DISCOUNT_TYPE, COUPON_VALIDITY_TYPE } from '@/tamsel/mall/codes'
import { formatCouponAmount, formatDiscountPercent } from '@/tamsel/mall/coupon'

/** A template may count its days from the taking; a coupon that has been taken always has its dates. */
function validityText(coupon: CouponTerms, isTaken: boolean) {
  const { validityType, fixedStartTerm, fixedEndTerm, validStartTime, validEndTime } = coupon
  if (!isTaken && validityType === COUPON_VALIDITY_TYPE.AFTER_RECEIVE.type) {
    return fixedStartTerm ? `领取后第 ${fixedStartTerm} 至 ${fixedEndTerm} 天可用` : `领取后 ${fixedEndTerm} 天内可用`
  }
  return [validStartTime, validEndTime].map(time => timeFormat(time, 'yyyy.mm.dd')).join(' - ')
}

/** What is printed on a coupon. */
export function couponFace(coupon: CouponTerms, isTaken: boolean) {
  const isPercent = coupon.discountType === COUPON_DISCOUNT_TYPE.PERCENT.type
  return {
    isPercent,
    figure: isPercent ? formatDiscountPercent(coupon.discountPercent) : formatCouponAmount(coupon.discountPrice),
    threshold: coupon.usePrice > 0 ? `满${formatCouponAmount(coupon.usePrice)}元可用` : '无门槛',
    validity: validityText(coupon, isTaken),
  }
}
