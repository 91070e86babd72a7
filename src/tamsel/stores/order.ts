import { defineStore } from 'pinia'
import { ref, watch } from 'vue'
import { tabStorage } from '@/kit/storage'
import type { StoredRechargeCoupon } from '@/tamsel/api/coupon'
import type { RechargeOrderType } from '@/tamsel/api/recharge'
import type { Decimal } from '@/tamsel/api/values'
import { sameId } from '@/tamsel/helper/id'
import { fieldsOf } from '@/tamsel/helper/record'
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

/** The draft outlasts a reload, in its tab. One with digits of an identity card in it is never stored. */
const persist = {
  key: 'order-store',
  storage: tabStorage,
  serializer: {
    serialize: ({ orderData }: { orderData?: RechargeOrderDraft }) =>
      JSON.stringify(orderData?.identityLast ? {} : { orderData, memberId: useUserStore().memberId }),
    /** A browser also brings back a tab that was closed before its member left. */
    deserialize(json: string) {
      const { orderData, memberId } = fieldsOf(JSON.parse(json))
      return sameId(memberId as Id, useUserStore().memberId) ? { orderData } : {}
    },
  },
}

/** The top-up that is being prepared, as long as its member stays. */
export const useOrderStore = defineStore(
  'order',
  () => {
    const user = useUserStore()
    /** The draft that the entry page hands to the confirm page. */
    const orderData = ref<RechargeOrderDraft>()

    function setOrderData(draft: RechargeOrderDraft | undefined) {
      orderData.value = draft
    }

    watch(
      () => user.memberId,
      (_id, formerId) => formerId && setOrderData(undefined),
    )

    return { orderData, setOrderData }
  },
  { persist },
)
