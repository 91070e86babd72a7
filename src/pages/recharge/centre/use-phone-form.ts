import { computed, reactive, ref } from 'vue'
import { normalizePhone, PHONE_LENGTH } from '@/biz/recharge/account'
import { readRows } from '@/biz/recharge/answer'
import type { RechargeRepeatDraft } from '@/biz/recharge/repeat-draft'
import { forgetCoupon } from '@/biz/recharge/stored-coupon'
import { COUPON_BUSINESS_TYPE } from '@/tamsel/api/coupon'
import { NO_LOADING } from '@/tamsel/api/options'
import { getPhoneGood, RECHARGE_ORDER_TYPE } from '@/tamsel/api/recharge'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useLoad } from '@/tamsel/composables/use-load'
import { sameId } from '@/tamsel/helper/id'
import { truncate, truncateTail } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import type { Id } from '@/tamsel/request'
import { useOrderStore } from '@/tamsel/stores/order'
import { readPhoneHistory } from '../phone-history'
import { phoneProducts, productFields, tileOf } from './products'
import { useCouponChoice } from './use-coupon-choice'

const CHIP_COUNT = 3
const CHIP_LENGTH = 3

export interface HistoryChip {
  phone: string
  shortRemark: string
}

const logged = (what: string) => (error: unknown) => {
  console.error(`[recharge] ${what}`, error)
  throw error
}

export function usePhoneForm() {
  const order = useOrderStore()
  const mobile = ref('')
  const chosenId = ref<Id>()
  const quickPhone = ref<string>()
  /** The number that the products were last loaded for; the empty text for none. Absent, it forces the next load. */
  let loadedFor: string | undefined

  const products = useLoad(
    () => readRows(getPhoneGood({}, NO_LOADING)).then(phoneProducts, logged('获取话费套餐失败')),
    { on: 'demand' },
  )
  const history = useLoad(() => readPhoneHistory(NO_LOADING).catch(logged('获取充值历史失败')), {
    member: true,
    onVisitor() {},
  })

  const isComplete = computed(() => mobile.value.length === PHONE_LENGTH)
  /** The first amount until one is chosen, and when the chosen one is no longer on sale. */
  const selected = computed(() => Math.max(0, products.data?.findIndex(({ id }) => sameId(id, chosenId.value)) ?? 0))
  const product = computed(() => products.data?.[selected.value])
  const tiles = computed(() => (products.data ?? []).map(tileOf))
  const chips = computed(() =>
    (history.data ?? []).slice(0, CHIP_COUNT).map(({ phone, remark }) => ({
      phone,
      shortRemark: remark ? truncate(remark, CHIP_LENGTH, '*') : truncateTail(phone, CHIP_LENGTH, '*'),
    })),
  )
  /** By its number: after a top-up the history comes in another order. */
  const quickIndex = computed(() => chips.value.findIndex(({ phone }) => phone === quickPhone.value))
  const awaitsChips = computed(() => history.status === 'loading')
  const fault = computed(() => {
    if (!isComplete.value) return '请输入11位手机号'
    if (products.isBusy) return '套餐加载中，请稍候'
    if (tiles.value.length === 0) return '没有可用套餐'
    return product.value ? '' : '请先选择套餐'
  })

  const validCoupon = useCouponChoice(COUPON_BUSINESS_TYPE.PHONE, () => ({
    orderAmount: product.value?.price ?? 0,
    rechargeMobile: isComplete.value ? mobile.value : '',
  }))

  function loadProducts(number = '') {
    if (number === loadedFor) return
    loadedFor = number
    void products.reload()
  }

  /** Whatever brings a number goes through here: typing, a chip, a saved number, an earlier order. */
  function enter(value: unknown) {
    mobile.value = normalizePhone(value)
    if (isComplete.value) return loadProducts(mobile.value)
    loadedFor = undefined
    forgetCoupon()
    if (!mobile.value) loadProducts()
  }

  function chooseChip({ phone }: HistoryChip) {
    quickPhone.value = phone
    enter(phone)
  }

  function chooseTile(index: number) {
    chosenId.value = products.data?.[index]?.id
    forgetCoupon()
  }

  function applyRepeatDraft({ orderType, account }: RechargeRepeatDraft) {
    if (Number(orderType) !== RECHARGE_ORDER_TYPE.PHONE || !account) return
    loadedFor = undefined
    enter(account)
  }

  /** Whether a draft has been stored. */
  function submit() {
    if (fault.value || !product.value) {
      toast(fault.value)
      return false
    }
    order.setOrderData({
      ...productFields(product.value),
      ordertype: RECHARGE_ORDER_TYPE.PHONE,
      phone: mobile.value,
      selectedCoupon: validCoupon() ?? null,
    })
    return true
  }

  /** The empty name tops up without the operator's check of the holder. */
  function nameHolder(name: string) {
    const draft = order.orderData
    if (draft) order.setOrderData({ ...draft, rechargeRealName: name, needRechargeRealNameVerify: name !== '' })
  }

  enter('')
  onSignOut(() => {
    chosenId.value = undefined
    quickPhone.value = undefined
    enter('')
  })

  const actions = { enter, chooseChip, chooseTile, applyRepeatDraft, submit, nameHolder }
  return reactive({ mobile, selected, quickIndex, products, tiles, chips, awaitsChips, fault, ...actions })
}
