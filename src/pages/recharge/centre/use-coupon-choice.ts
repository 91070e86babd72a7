import { onScopeDispose, watch } from 'vue'
import { normalizeCouponChoice } from '@/biz/recharge/coupon'
import { type CouponOrder, forgetCoupon, stillValidCoupon } from '@/biz/recharge/stored-coupon'
import { getCouponSelectList, type RechargeCoupon } from '@/tamsel/api/coupon'
import { latestOnly } from '@/tamsel/helper/async'
import { answerOf, payloadOf } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'

/** Keeps the stored coupon true to what a form shows. The result is the coupon that holds at this moment. */
export function useCouponChoice(businessType: number, order: () => CouponOrder) {
  const user = useUserStore()
  const queries = latestOnly()
  let usable: RechargeCoupon[] = []

  function revalidate() {
    const coupon = stillValidCoupon(usable, order())
    if (!coupon) forgetCoupon()
    return coupon
  }

  async function refresh() {
    const isLatest = queries.begin()
    const canHaveCoupons = user.isLogin && order().orderAmount > 0
    const answer = canHaveCoupons && (await answerOf(getCouponSelectList({ businessType, ...order() })))
    if (!isLatest()) return
    usable = normalizeCouponChoice(payloadOf(answer)).usable
    revalidate()
  }

  watch([() => user.isLogin, order], refresh)
  onScopeDispose(queries.cancel)

  return revalidate
}
