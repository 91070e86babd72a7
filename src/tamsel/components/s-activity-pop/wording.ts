import type { SettlementReward } from '@/tamsel/api/product/spu'
import type { CouponTerms } from '@/tamsel/api/promotion/coupon'
import { timeFormat } from '@/tamsel/helper/date'
import { fenToYuan } from '@/tamsel/helper/money'
import { COUPON_DISCOUNT_TYPE, COUPON_VALIDITY_TYPE } from '@/tamsel/mall/codes'

/** Empty until the activity's times are known. */
export const rewardPeriod = ({ startTime, endTime }: SettlementReward) =>
  startTime || endTime ? `${timeFormat(startTime, 'yyyy.mm.dd')} - ${timeFormat(endTime, 'yyyy.mm.dd')}` : ''

/** Amounts are written out to the fen here; a percentage reads as it does on every coupon. */
export function couponWording(coupon: CouponTerms) {
  const isPercent = coupon.discountType === COUPON_DISCOUNT_TYPE.PERCENT.type
  const hasFixedDates = coupon.validityType === COUPON_VALIDITY_TYPE.FIXED_DATE.type
  return {
    ...(!isPercent && { figure: fenToYuan(coupon.discountPrice) }),
    threshold: `满￥${fenToYuan(coupon.usePrice)}可用`,
    validity: hasFixedDates
      ? `${timeFormat(coupon.validStartTime)}-${timeFormat(coupon.validEndTime)}`
      : `领取后${coupon.fixedStartTerm}-${coupon.fixedEndTerm}天可用`,
  }
}
