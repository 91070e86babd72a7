// The one coupon that is chosen for the order being prepared. There never is one as long as `getCouponSelectList` has
// none to offer; the forms and the checkout follow whatever it answers.
import { offerStorage, peekStorage } from '@/kit/storage'
import type { RechargeCoupon, StoredRechargeCoupon } from '@/tamsel/api/coupon'
import { sameId } from '@/tamsel/helper/id'
import { firstPresent, textOf } from '@/tamsel/helper/text'
import { isSameAmount } from './pricing'

const KEY = 'rechargeSelectedCoupon'

export type CouponOrder = Pick<StoredRechargeCoupon, 'orderAmount' | 'rechargeMobile'>

export const storedCoupon = () => peekStorage<StoredRechargeCoupon>(KEY) || undefined
export const storeCoupon = (coupon: StoredRechargeCoupon) => offerStorage(KEY, coupon)
export const forgetCoupon = () => offerStorage(KEY, undefined)

/** The stored coupon, as long as it was chosen for this very order and is still among the usable ones. */
export function stillValidCoupon(usable: RechargeCoupon[], order: CouponOrder): StoredRechargeCoupon | undefined {
  const stored = storedCoupon()
  if (!stored) return undefined
  const coupon = usable.find(({ id }) => sameId(id, firstPresent(stored.id, stored.couponUserId)))
  const isForOrder =
    isSameAmount(stored.orderAmount, order.orderAmount) && textOf(stored.rechargeMobile) === order.rechargeMobile
  return coupon && isForOrder ? { ...coupon, ...stored } : undefined
}
