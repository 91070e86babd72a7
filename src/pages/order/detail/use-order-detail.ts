import { ref } from 'vue'
import { getOrder } from '@/tamsel/api/pay/order'
import { getDeliveryPickUpStore, type PickupStore } from '@/tamsel/api/trade/delivery'
import { getOrderDetail, type TradeOrder } from '@/tamsel/api/trade/order'
import { latestOnly, singleFlight } from '@/tamsel/helper/async'
import { attachOrderButtons } from '@/tamsel/mall/order-state'
import { answerOf, dataOf, type Id, isSuccess } from '@/tamsel/request'
import { buildPaymentDetail, type OrderPaymentDetail } from './payment-detail'

export type DetailedOrder = TradeOrder & { paymentDetail: OrderPaymentDetail }

async function payOrderOf({ payOrderId }: TradeOrder) {
  if (!payOrderId) return {}
  const payOrder = await dataOf(getOrder(payOrderId))
  if (!payOrder) console.warn('[Order] 读取支付明细失败')
  return payOrder ?? {}
}

/**
 * The order that a query names by its id or by its pay order's number. `onRefused` hears that the backend will not
 * show it; a call that gets no answer at all says nothing about the order, and leaves what is on screen.
 */
export function useOrderDetail(query: { id?: string; payOrderNo?: string }, onRefused: () => void) {
  const order = ref<DetailedOrder>()
  const pickupStore = ref<PickupStore | null>()
  const hasFailed = ref(false)
  const loads = latestOnly()
  let orderId: Id | null | undefined = query.id

  async function askForOrder() {
    if (!orderId && query.payOrderNo) orderId = (await dataOf(getOrder({ no: query.payOrderNo })))?.merchantOrderId
    return answerOf(getOrderDetail(orderId || 0))
  }

  async function show(found: TradeOrder, isLatest: () => boolean) {
    const paymentDetail = buildPaymentDetail(found, await payOrderOf(found))
    if (!isLatest()) return
    attachOrderButtons(found)
    order.value = { ...found, paymentDetail }
    if (found.pickUpStoreId) pickupStore.value = await dataOf(getDeliveryPickUpStore(found.pickUpStoreId))
  }

  /** For after a change: it outdates a load that is under way. */
  async function reload() {
    const isLatest = loads.begin()
    hasFailed.value = false
    const answer = await askForOrder()
    if (!isLatest()) return
    if (isSuccess(answer) && answer.data) await show(answer.data, isLatest)
    else if (answer) onRefused()
    else hasFailed.value = true
  }

  return { order, pickupStore, hasFailed, reload, loadOrderDetail: singleFlight(reload) }
}
