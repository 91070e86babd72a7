import { reactive, ref, shallowRef } from 'vue'
import { hasOpenPopup, moveUnderWay, usePage } from '@/kit/pages'
import { getAddressList, isDefaultAddress } from '@/tamsel/api/member/address'
import { createOrder, type OrderConfirmPayload, type SettlementResult, settlementOrder } from '@/tamsel/api/trade/order'
import { useAction } from '@/tamsel/composables/use-action'
import { latestOnly } from '@/tamsel/helper/async'
import { sameId } from '@/tamsel/helper/id'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, dataOf, type Id, isSuccess, messageOf, quietly } from '@/tamsel/request'
import { startsQuietly } from '@/tamsel/request/quiet'
import { useCartStore } from '@/tamsel/stores/cart'
import { costsTheSame, type DeliverySelection, expressDelivery, missingForDelivery } from './delivery'
import { orderDraft } from './draft'

/**
 * A draft on its way to an order. What is ordered is always what the figures on screen were worked out for. Ordering
 * carries no request number, so after `onUnanswered` only the buyer can tell whether another try would order twice.
 */
export function useCheckout(purchase: OrderConfirmPayload, onUnanswered?: () => Promise<void>) {
  const page = usePage()
  const payload = reactive({ ...purchase })
  const delivery = shallowRef(expressDelivery())
  const settlement = shallowRef<SettlementResult>()
  const settling = ref(false)
  /** Why the latest settlement gave no figures. */
  const failure = ref('')
  /** Until then no address on the card doesn't mean that the member has none. */
  const isAddressKnown = ref(false)

  const settlements = latestOnly()
  let priced: { couponId?: Id; delivery: DeliverySelection } | undefined

  /** The old figures stay on screen only if the coupon and the address they belong to can come back too. */
  function returnToPriced() {
    if (!priced) {
      settlement.value = undefined
      return
    }
    payload.couponId = priced.couponId
    if (costsTheSame(priced.delivery, delivery.value)) return
    const { deliveryType, addressInfo } = priced.delivery
    delivery.value = { ...delivery.value, deliveryType, addressInfo }
  }

  /** Resolves whether the figures on screen are now its own. Quietly it holds back no order: each is settled anew. */
  async function settleOrder() {
    const isLatest = settlements.begin()
    settling.value = !startsQuietly()
    failure.value = ''
    const answer = await answerOf(settlementOrder(orderDraft(payload, delivery.value)))
    if (!isLatest()) return false
    settling.value = false
    if (!isSuccess(answer) || !answer.data) {
      failure.value = messageOf(answer, '请检查网络后重试')
      returnToPriced()
      await takeDefaultAddress(isLatest)
      return false
    }
    settlement.value = answer.data
    if (answer.data.address) delivery.value = { ...delivery.value, addressInfo: answer.data.address }
    isAddressKnown.value = true
    priced = { couponId: payload.couponId, delivery: delivery.value }
    return true
  }

  /** The backend names it beside its figures. Without those, it is in the address book. */
  async function takeDefaultAddress(isLatest: () => boolean) {
    if (delivery.value.addressInfo) return
    const addresses = await dataOf(quietly(getAddressList))
    if (!addresses || !isLatest()) return
    delivery.value = { ...delivery.value, addressInfo: addresses.find(isDefaultAddress) }
    isAddressKnown.value = true
  }

  async function changeDelivery(selection: DeliverySelection) {
    const isPriced = costsTheSame(delivery.value, selection)
    delivery.value = selection
    if (!isPriced) await settleOrder()
  }

  /** The address may read differently under the same id, or be gone: the old figures are nothing to return to. */
  function followAddressBook({ removedId }: { removedId?: Id }) {
    if (sameId(removedId, delivery.value.addressInfo?.id))
      delivery.value = { ...delivery.value, addressInfo: undefined }
    priced = undefined
    return settleOrder()
  }

  function changeCoupon(couponId: Id | undefined) {
    payload.couponId = couponId
    return settleOrder()
  }

  /** A promotion may have ended since its price was shown. Another total is shown first, and ordered by the next tap. */
  async function isPriceUpToDate() {
    const shown = settlement.value
    if (!(await settleOrder())) return false
    const isSame =
      shown?.price.payPrice === settlement.value?.price.payPrice && shown?.usePoint === settlement.value?.usePoint
    if (!isSame) toast('订单金额已更新，请确认后再提交')
    return isSame
  }

  async function submitConfirmedOrder() {
    if (settling.value) return undefined
    const missing = missingForDelivery(delivery.value)
    if (missing) return void toast(missing)
    if (!(await isPriceUpToDate())) return undefined
    // Whoever has turned to something else meanwhile may be choosing another address or a coupon.
    await moveUnderWay()
    if (!page.isTop || hasOpenPopup(page)) return undefined
    const placing = createOrder({ ...orderDraft(payload, delivery.value), remark: payload.remark })
    // A call that wants a login has not been carried out.
    const answer = await placing.catch(() => undefined)
    if (answer === undefined) return undefined
    const order = isSuccess(answer) && answer.data?.id ? answer.data : undefined
    if (!order && (!answer || isSuccess(answer))) await onUnanswered?.()
    if (order && Number(payload.items[0]?.cartId) > 0) useCartStore().getList()
    return order
  }

  const { run: submit, busy: submitting } = useAction(submitConfirmedOrder, { isFinal: Boolean })

  return {
    payload,
    delivery,
    settlement,
    settling,
    failure,
    isAddressKnown,
    submitting,
    settleOrder,
    changeDelivery,
    followAddressBook,
    changeCoupon,
    /** Resolves the new order; nothing when none was made. */
    submit,
  }
}
