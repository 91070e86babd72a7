/*
 * Turns a coupon's terms into the texts for its kind, offer and validity. The discount type
 * chooses between an amount off and a percentage, the validity type between days counted from
 * receipt and fixed dates. A type that is neither REDUCE nor AFTER_RECEIVE gets the second
 * wording.
 */
import type { CouponTerms } from '@/tamsel/api/promotion/coupon'
import { timeFormat } from '@/tamsel/helper/date'
import { fenToYuan } from '@/tamsel/helper/money'
import { COUPON_DISCOUNT_TYPE, COUPON_VALIDITY_TYPE } from '@/tamsel/mall/codes'
import { formatDiscountPercent } from '@/tamsel/mall/coupon'

export function termTexts(coupon: CouponTerms) {
  const takesOff = coupon.discountType === COUPON_DISCOUNT_TYPE.REDUCE.type
  const gain = takesOff
    ? `减 ${fenToYuan(coupon.discountPrice)} 元`
    : `打 ${formatDiscountPercent(coupon.discountPercent)} 折`
  return {
    kind: takesOff ? '满减券' : '折扣券',
    offer: `满 ${fenToYuan(coupon.usePrice)} 元， ${gain}`,
    validity:
      coupon.validityType === COUPON_VALIDITY_TYPE.AFTER_RECEIVE.type
        ? `有效期：领取后 ${coupon.fixedEndTerm} 天内可用`
        : `有效期: ${timeFormat(coupon.validStartTime)} 至 ${timeFormat(coupon.validEndTime)}`,
  }
}
