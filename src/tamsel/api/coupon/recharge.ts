import type { Id } from '@/tamsel/request'
import type { ServiceCoupon } from './index'

/** A member's coupon as the recharge pages list it. */
export interface RechargeCoupon {
  id: string
  couponUserId: Id
  name: string
  /** Yuan, or the "8.5" of 8.5折. */
  amount: string
  couponType: number
  isDiscount: boolean
  discountLimitAmount: string
  thresholdText: string
  expireDate: string
  /** What the backend says is left to pay with it. */
  payAmount: string
  usable: boolean
  reason: string
  /** The reason names something that the member can do about it. */
  action: boolean
  ruleTags: string[]
  raw: ServiceCoupon
}

/** A chosen coupon, with the order that it was chosen for. */
export interface StoredRechargeCoupon extends RechargeCoupon {
  orderAmount: number
  /** Empty for electricity. */
  rechargeMobile: string
  sourcePage?: 'recharge-index'
}
