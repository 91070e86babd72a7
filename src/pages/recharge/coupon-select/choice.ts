import { normalizePhone } from '@/biz/recharge/account'
import type { CouponPackage } from '@/biz/recharge/coupon'
import { numberOf } from '@/biz/recharge/pricing'
import { COUPON_BUSINESS_TYPE } from '@/tamsel/api/coupon'

const { PHONE, ELECTRICITY } = COUPON_BUSINESS_TYPE

export const readCouponQuery = (query: Record<string, string | undefined>) => ({
  businessType: Number(query.businessType) === ELECTRICITY ? ELECTRICITY : PHONE,
  order: {
    orderAmount: numberOf(query.orderAmount || query.amount),
    rechargeMobile: normalizePhone(query.rechargeMobile),
  },
  returnsToCheckout: query.returnMode === 'redirect',
})

/** The coupon that stands for a package: two of "话费充值优惠券" read "券 × 2张". */
export function packageCoupon({ coupons }: CouponPackage) {
  const { amount = '0', name = '优惠券', count = 1 } = coupons[0] ?? {}
  return { amount, text: `${name.replace('话费充值', '').replace('优惠券', '券')} × ${count}张` }
}
