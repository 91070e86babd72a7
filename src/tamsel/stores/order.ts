import { defineStore } from 'pinia'
import { ref, watch } from 'vue'
import type { StoredRechargeCoupon } from '@/tamsel/api/coupon'
import type { RechargeOrderType } from '@/tamsel/api/recharge'
import type { Decimal } from '@/tamsel/api/values'
import type { Id } from '@/tamsel/request'
import { useUserStore } from './user'

/** A top-up as a form hands it to the checkout. Amounts are yuan. */
export interface RechargeOrderDraft {
  ordertype: RechargeOrderType
  /** The product's. */
  id: Id
  /** The face value. */
  cash: Decimal
  /** The member's price, before coupons. */
  noramlPrice: number
  discountText: string
  /** Empty for electricity. */
  phone: string
  selectedCoupon?: StoredRechargeCoupon | null
  rechargeRealName?: string
  needRechargeRealNameVerify?: boolean

  // Electricity only
  account?: string
  province?: string
  city?: string
  area?: string
  /** The paying unit. */
  cardType?: string
  /** The payment type's code, and its name. */
  type?: string
  typeName?: string
  identityLast?: string
}

/** What the recharge pages hand to each other. It ends with its member's session. */
export const useOrderStore = defineStore('order', () => {
  const user = useUserStore()
  /** The draft that the entry page hands to the confirm page. */
  const orderData = ref<RechargeOrderDraft>()
  /** The number chosen on the history page, for the entry page to fill in. */
  const historyPhone = ref('')

  function setOrderData(draft: RechargeOrderDraft | undefined) {
    orderData.value = draft
  }

  function setHistoryPhone(phone: string) {
    historyPhone.value = phone
  }

  watch([() => user.isLogin, () => user.userInfo.id], ([isLogin], [, formerId]) => {
    if (isLogin && !formerId) return
    setOrderData(undefined)
    setHistoryPhone('')
  })

  return { orderData, historyPhone, setOrderData, setHistoryPhone }
})
