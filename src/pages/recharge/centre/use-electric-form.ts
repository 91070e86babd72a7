import { computed, reactive, ref } from 'vue'
import { type NormalAccount, validateRechargeAccount } from '@/biz/recharge/account'
import { readRows } from '@/biz/recharge/answer'
import type { RechargeRepeatDraft } from '@/biz/recharge/repeat-draft'
import { forgetCoupon } from '@/biz/recharge/stored-coupon'
import { COUPON_BUSINESS_TYPE } from '@/tamsel/api/coupon'
import { getEleGood, RECHARGE_ORDER_TYPE } from '@/tamsel/api/recharge'
import { RECHARGE_PAYMENT_TYPE } from '@/tamsel/api/recharge/account'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useLoad } from '@/tamsel/composables/use-load'
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import { useOrderStore } from '@/tamsel/stores/order'
import {
  accountOf,
  type ElectricEntry,
  electricDraft,
  electricFault,
  NO_ACCOUNT,
  repeatedEntry,
} from './electric-entry'
import { DEFAULT_UNIT, tileOf, type UnitGroup, unitGroups } from './products'
import { useCouponChoice } from './use-coupon-choice'
import { useElectricHistory } from './use-electric-history'

/** The request layer tells every other failure itself. */
function reportRejection(error: unknown) {
  const { msg, message } = fieldsOf(error)
  toast(textOf(msg || message) || '电费商品加载失败')
  return false as const
}

export function useElectricForm() {
  const order = useOrderStore()
  const entry = reactive<ElectricEntry>({
    ...NO_ACCOUNT,
    carrier: DEFAULT_UNIT,
    paymentType: RECHARGE_PAYMENT_TYPE.HOME,
  })
  const unit = ref<UnitGroup>()
  const selected = ref(0)
  const { history, remember } = useElectricHistory()
  const showsHistory = ref(false)

  const products = useLoad(async () => unitGroups(await readRows(getEleGood().catch(reportRejection))), {
    onLoaded([first]) {
      const group = unitNamed(unit.value?.typeName) ?? first
      const { identityLast } = entry
      if (group) chooseUnit(group)
      // The member has chosen no other unit.
      entry.identityLast = identityLast
    },
  })

  const units = computed(() => products.data ?? [])
  const product = computed(() => unit.value?.products[selected.value])
  const tiles = computed(() => unit.value?.products.map(tileOf) ?? [])

  useCouponChoice(COUPON_BUSINESS_TYPE.ELECTRICITY, () => ({
    orderAmount: product.value?.price ?? 0,
    rechargeMobile: '',
  }))

  const unitNamed = (name?: string) => units.value.find(({ typeName }) => typeName === name)

  function chooseUnit(group: UnitGroup) {
    if (group === unit.value) return
    const preselected = group.products.findIndex(({ isDefaultSelected }) => isDefaultSelected)
    unit.value = group
    selected.value = Math.max(0, preselected)
    Object.assign(entry, { carrier: group.typeName, identityLast: '' })
    forgetCoupon()
  }

  function chooseTile(index: number) {
    if (index === selected.value) return
    selected.value = index
    forgetCoupon()
  }

  function applyAccount(saved: NormalAccount) {
    const fault = validateRechargeAccount(saved)
    const group = unitNamed(saved.carrier)
    if (fault || !group) return toast(fault || '该账户的缴费单位暂不可用，请重新选择')
    const { account, province, city, area, paymentType } = saved
    chooseUnit(group)
    Object.assign(entry, { account, province, city, area, paymentType, identityLast: '' })
    showsHistory.value = false
  }

  function applyHistoryEntry(past: NormalAccount) {
    if (past.province && past.city && past.carrier) return applyAccount(past)
    entry.account = past.account
    showsHistory.value = false
  }

  /** The order's own unit stands in until the units are here. */
  function applyRepeatDraft(draft: RechargeRepeatDraft) {
    if (Number(draft.orderType) !== RECHARGE_ORDER_TYPE.ELECTRICITY || !draft.account) return
    const ownUnit = { typeName: textOf(draft.cardType), products: [] }
    chooseUnit(unitNamed(ownUnit.typeName) ?? units.value[0] ?? ownUnit)
    Object.assign(entry, repeatedEntry(draft))
  }

  function clearHistoryCache() {
    Object.assign(entry, NO_ACCOUNT)
    showsHistory.value = false
  }

  /** Whether a draft has been stored. It is a copy: the form keeps what it shows, and later edits don't reach it. */
  function submit() {
    const fault = electricFault(entry)
    if (!fault) remember(accountOf(entry))
    if (fault || !product.value) {
      toast(fault || '请先选择充值金额')
      return false
    }
    order.setOrderData(electricDraft(entry, product.value))
    return true
  }

  onSignOut(clearHistoryCache)

  const actions = { chooseUnit, chooseTile, applyAccount, applyHistoryEntry, applyRepeatDraft, clearHistoryCache }
  return reactive({ entry, products, units, unit, selected, tiles, history, showsHistory, submit, ...actions })
}
