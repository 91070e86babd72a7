import { computed, reactive, shallowRef } from 'vue'
import { orderTypeOf } from '@/biz/recharge/kinds'
import { forgetCoupon, storedCoupon } from '@/biz/recharge/stored-coupon'
import { onShow, usePage } from '@/kit/pages'
import type { StoredRechargeCoupon } from '@/tamsel/api/coupon'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { toast } from '@/tamsel/helper/toast'
import { replacePage } from '@/tamsel/router'
import { useOrderStore } from '@/tamsel/stores/order'
import { useUserStore } from '@/tamsel/stores/user'
import { cashierUrl } from '../routes'
import { useComputeOverview } from '../use-compute-overview'
import { applicableCoupon, computeDeductionText, type Draft, orderAmountOf, payAmountOf } from './amounts'
import { placeOrder } from './place-order'

export function useCheckout() {
  const page = usePage()
  const user = useUserStore()
  const overview = useComputeOverview()
  const draft = shallowRef<Draft>({ ...useOrderStore().orderData })
  const orderAmount = computed(() => orderAmountOf(draft.value))
  const coupon = shallowRef<StoredRechargeCoupon>()
  /** Kept once the order exists: when the cashier fails to open, the next tap must not order again. */
  let cashier = ''

  function reportFailure(message: string) {
    if (/券|coupon/i.test(message)) {
      forgetCoupon()
      coupon.value = undefined
    }
    toast(message)
  }

  const { run: submitOrder, busy: loading } = useAction(async () => {
    if (!user.isLogin) return
    if (!cashier) {
      const placed = await placeOrder(draft.value, coupon.value)
      // Without a session the login popup has opened, and says it all.
      if ('failure' in placed) return user.isLogin ? reportFailure(placed.failure) : undefined
      forgetCoupon()
      cashier = cashierUrl({ ...placed, id: placed.orderId, orderType: orderTypeOf(draft.value.ordertype) })
    }
    if (page.isTop) await replacePage(cashier)
  })

  onShow(() => {
    if (!user.isLogin) return
    coupon.value = applicableCoupon(draft.value, storedCoupon())
    if (!coupon.value) forgetCoupon()
  })

  // Or the next member would see this one's account, and be led to pay for it.
  onSignOut(() => {
    draft.value = {}
    coupon.value = undefined
    cashier = ''
  })

  return reactive({
    draft,
    totalPrice: computed(() => payAmountOf(orderAmount.value, coupon.value)),
    computeText: computed(() => computeDeductionText(overview.value, orderAmount.value)),
    loading,
    submitOrder,
  })
}
