import Big from 'big.js'
import {
  COUPON_BUSINESS_TYPE,
  type CouponPackageRecord,
  type CouponSelectList,
  type RechargeCoupon,
  SERVICE_COUPON_TYPE,
  type ServiceCoupon,
  type ServiceCouponTemplate,
  type ServiceCouponTerms,
} from '@/tamsel/api/coupon'
import type { TimeValue } from '@/tamsel/helper/date'
import { amountOf } from '@/tamsel/helper/number'
import { firstPresent } from '@/tamsel/helper/text'
import { formatRechargeDate } from './date'
import { numberOf, trimNumberText } from './pricing'

/** As the backend sends it, or normalised with the backend's record under `raw`. */
type Terms = ServiceCouponTerms & { raw?: ServiceCouponTerms }

const DEFAULT_NAMES: Record<number, string> = {
  [COUPON_BUSINESS_TYPE.EXPRESS]: '快递券',
  [COUPON_BUSINESS_TYPE.PHONE]: '话费券',
  [COUPON_BUSINESS_TYPE.ELECTRICITY]: '电费券',
}

const RULE_TAGS = [
  ['registeredMobileOnly', '仅限注册手机号'],
  ['naturalMonthLimitOne', '每自然月限用1张'],
] as const

const isSet = (flag: unknown) => ['true', '1'].includes(String(flag))
const typeIn = (terms: Terms = {}) => firstPresent(terms.couponType, terms.type, terms.templateType)
const discountIn = (terms: Terms = {}) => firstPresent(terms.discountAmount, terms.discount_amount)
const capIn = (terms: Terms = {}) => firstPresent(terms.discountLimitAmount, terms.discount_limit_amount)

export const couponTypeOf = (coupon: Terms) => numberOf(typeIn(coupon) ?? typeIn(coupon.raw))

export const isDiscountCoupon = (coupon: Terms) => couponTypeOf(coupon) === SERVICE_COUPON_TYPE.PERCENT

/** Yuan; for a discount coupon the 8.5 of "8.5折", which the backend sends as 0.85. */
export function couponFaceValue(coupon: Terms) {
  const discount = discountIn(coupon.raw) ?? discountIn(coupon)
  if (isDiscountCoupon(coupon) && discount !== undefined) return amountOf(discount).times(10).toNumber()
  return firstPresent(discount, coupon.couponAmount, coupon.discountValue, coupon.amount) ?? 0
}

/** 0 is no cap. */
export const couponDiscountCap = (coupon: Terms) => numberOf(capIn(coupon) ?? capIn(coupon.raw))

export function couponDeduction(coupon: Terms, orderAmount: unknown = 0) {
  const amount = amountOf(orderAmount)
  const value = amountOf(couponFaceValue(coupon)).toNumber()
  if (!isDiscountCoupon(coupon)) return Math.min(amount.toNumber(), value)
  const saved = Big(10).minus(Math.min(10, value)).times(amount).div(10).toNumber()
  const cap = couponDiscountCap(coupon)
  return cap > 0 ? Math.min(saved, cap) : saved
}

export const couponDisplayName = ({ displayCouponName, couponName, businessType }: ServiceCouponTemplate) =>
  displayCouponName || couponName || DEFAULT_NAMES[Number(businessType)] || '优惠券'

export const couponExpireDate = (value: TimeValue) => formatRechargeDate(value).slice(0, 10)

export const couponThresholdText = ({ thresholdAmount }: Terms) =>
  numberOf(thresholdAmount) > 0 ? `满${trimNumberText(thresholdAmount)}使用` : '无门槛'

export function normalizeUserCoupon(coupon: ServiceCoupon & Terms, position: number): RechargeCoupon {
  const couponUserId = firstPresent(coupon.couponUserId, coupon.id) ?? position
  return {
    id: String(couponUserId),
    couponUserId,
    name: coupon.couponName || '优惠券',
    amount: trimNumberText(couponFaceValue(coupon)),
    couponType: couponTypeOf(coupon),
    isDiscount: isDiscountCoupon(coupon),
    discountLimitAmount: trimNumberText(couponDiscountCap(coupon)),
    thresholdText: couponThresholdText(coupon),
    expireDate: couponExpireDate(coupon.validEndTime),
    payAmount: trimNumberText(coupon.payAmount),
    usable: coupon.usable !== false,
    reason: `原因：${coupon.unavailableReason || '暂不可用'}`,
    action: /领取|前往/.test(coupon.unavailableReason ?? ''),
    ruleTags: RULE_TAGS.filter(([flag]) => isSet(coupon[flag] ?? coupon.raw?.[flag])).map(([, tag]) => tag),
    raw: coupon,
  }
}

/** The list that a coupon stands in says whether it is usable. */
export function normalizeCouponChoice({ usableList, unusableList, bestCouponUserId }: Partial<CouponSelectList> = {}) {
  const normalized = (list: ServiceCoupon[] | undefined, usable: boolean) =>
    (list ?? []).map((coupon, position) => ({ ...normalizeUserCoupon(coupon, position), usable }))
  return { usable: normalized(usableList, true), unusable: normalized(unusableList, false), bestCouponUserId }
}

export const normalizeCouponTemplate = (item: ServiceCouponTemplate, position: number) => ({
  id: firstPresent(item.id, item.templateId, item.batchNo) ?? position,
  name: couponDisplayName(item),
  amount: trimNumberText(couponFaceValue(item)),
  count: item.quantity || 1,
  businessType: item.businessType,
})

export const normalizeCouponPackage = ({ id, activityName, salePrice, items }: CouponPackageRecord) => ({
  id,
  title: activityName || '优惠套餐',
  price: trimNumberText(salePrice),
  coupons: (items ?? []).map(normalizeCouponTemplate),
})

export type CouponPackage = ReturnType<typeof normalizeCouponPackage>

/** The first package with a coupon for this business, else the first of all. */
export function packageToOffer(records: CouponPackageRecord[], businessType: number) {
  const packages = records.map(normalizeCouponPackage)
  const fits = ({ coupons }: CouponPackage) => coupons.some(coupon => Number(coupon.businessType) === businessType)
  return packages.find(fits) ?? packages.at(0)
}
