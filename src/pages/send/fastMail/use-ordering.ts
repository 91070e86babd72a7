import { onScopeDispose } from 'vue'
import { usePage } from '@/kit/pages'
import { createOrder, type ExpressOrder, getOrder } from '@/tamsel/api/express'
import { PayOrderType } from '@/tamsel/api/pay/order'
import { latestOnly } from '@/tamsel/helper/async'
import { errorText } from '@/tamsel/helper/error'
import { withQuery } from '@/tamsel/helper/query'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, dataOf, failureOf, isSettled, isSuccess, quietly, Refusal } from '@/tamsel/request'
import { openPage } from '@/tamsel/router'
import { useUserStore } from '@/tamsel/stores/user'
import { isInReview, isPaid, mergeShipmentOrder, ORDER_CLOSED, type Shipment } from './shipment'
import { areAllReady, dropQuote, orderPayloadOf, type ParcelSendingState, whileBusy } from './state'
import type { ShipmentDraftKeeper } from './use-shipment-draft'

export const NOT_AGREED = '请先同意电子运单契约条款'

const cashierUrl = ({ id, payOrderId }: ExpressOrder) =>
  withQuery('/pages/pay/index', { id: payOrderId, orderType: PayOrderType.DELIVERY, expressOrderId: id })

export function useOrdering(state: ParcelSendingState, draft: ShipmentDraftKeeper) {
  const { shipmentDraftKey, saveShipmentDraft, restoreShipmentDraft } = draft
  const page = usePage()
  const user = useUserStore()
  const refreshes = latestOnly()

  /** Gives the order if it waits for its payment, and throws what has become of it otherwise. */
  function unpaid(shipment: Shipment, order: ExpressOrder) {
    mergeShipmentOrder(shipment, order)
    saveShipmentDraft()
    if (!shipment.order) {
      state.activeSheet = ''
      throw new Error(ORDER_CLOSED)
    }
    if (isPaid(shipment)) throw new Error('该寄件订单已支付')
    if (isInReview(shipment)) throw new Error('付款凭证已提交，等待审核')
    return shipment.order
  }

  async function confirmOrder(shipment: Shipment, { id }: ExpressOrder) {
    const order = await dataOf(getOrder(id))
    if (!order) throw new Error('订单状态暂未确认，请稍后重试')
    return unpaid(shipment, order)
  }

  async function createShipmentOrder(shipment: Shipment) {
    const payload = shipment.unanswered ?? orderPayloadOf(state, shipment)
    const answer = await answerOf(createOrder(payload))
    if (isSettled(answer)) shipment.unanswered = null
    // A session that has ended orders nothing.
    else if (user.isLogin) shipment.unanswered = payload
    if (!isSuccess(answer)) throw failureOf(answer, shipment.unanswered ? '未收到下单结果，请再次下单' : '创建订单失败')
    if (!answer.data?.payOrderId) throw new Error('支付单创建失败')
    shipment.order = answer.data
    // What is ordered at a later try may have lapsed since the first.
    return unpaid(shipment, answer.data)
  }

  /** The draft is all that remembers an order, so nothing is ordered or paid unless the draft can be written. */
  const placeShipmentOrder = (shipment: Shipment) =>
    whileBusy(state, async () => {
      if (isPaid(shipment) || isInReview(shipment)) return
      if (!state.agreed) return toast(NOT_AGREED)
      if (!saveShipmentDraft()) {
        // A page that has closed may have stored its late order since. Until this one shows it, no retry would succeed.
        restoreShipmentDraft()
        return toast('寄件信息暂未保存，请稍后重试')
      }
      const owner = shipmentDraftKey.value
      try {
        const order = await (shipment.order ? confirmOrder(shipment, shipment.order) : createShipmentOrder(shipment))
        if (!saveShipmentDraft()) throw new Error('寄件信息暂未保存，请稍后点击继续支付')
        if (page.isTop && owner === shipmentDraftKey.value) await openPage(cashierUrl(order))
      } catch (error) {
        const reason = errorText(error, '创建订单失败')
        if (error instanceof Refusal) dropQuote(state, shipment, reason)
        toast(reason)
      }
    })

  async function refreshShipmentOrders() {
    const owner = shipmentDraftKey.value
    const ids = state.shipments.flatMap(({ order }) => order?.id ?? [])
    if (!owner || !user.isLogin || ids.length === 0) return
    await whileBusy(state, async () => {
      const isWanted = refreshes.begin()
      const orders = await Promise.all(ids.map(id => dataOf(quietly(() => getOrder(id)))))
      if (!isWanted() || owner !== shipmentDraftKey.value) return

      for (const order of orders) for (const shipment of state.shipments) if (order) mergeShipmentOrder(shipment, order)
      if (!areAllReady(state)) state.activeSheet = ''
      saveShipmentDraft()
      if (user.isLogin && !orders.every(Boolean)) toast('部分订单状态暂未更新，继续支付时会重新确认')
    })
  }

  onScopeDispose(refreshes.cancel)

  return { placeShipmentOrder, refreshShipmentOrders }
}
