import { getOrder, type PayOrder } from '@/tamsel/api/pay/order'
import { getDeliveryPickUpStore, type PickupStore } from '@/tamsel/api/trade/delivery'
import { getOrderDetail, type TradeOrder } from '@/tamsel/api/trade/order'
import { sameId } from '@/tamsel/helper/id'
import { attachOrderButtons } from '@/tamsel/mall/order-state'
import { currentTone, dataOf, unwrap } from '@/tamsel/request'
import { buildPaymentDetail, type OrderPaymentDetail } from './payment-detail'

export type DetailedOrder = TradeOrder & {
  /** Empty when the order has none; absent when it could not be read, and nobody knows how the order was paid. */
  payOrder?: Partial<PayOrder>
  paymentDetail: OrderPaymentDetail
  pickupStore?: PickupStore | null
}

/** What was read before the payment doesn't tell how the order has been paid since. */
const isSamePayment = ({ payOrderId, payStatus }: TradeOrder, known: TradeOrder | undefined) =>
  known?.payStatus === payStatus && sameId(known.payOrderId, payOrderId)

async function payOrderOf(order: TradeOrder, known: DetailedOrder | undefined) {
  if (!order.payOrderId) return {}
  const payOrder = await dataOf(getOrder(order.payOrderId))
  if (payOrder) return payOrder
  console.warn('[Order] 读取支付明细失败')
  return isSamePayment(order, known) ? known?.payOrder : undefined
}

async function storeOf({ pickUpStoreId }: TradeOrder, known: DetailedOrder | undefined) {
  if (!pickUpStoreId) return undefined
  const store = await dataOf(getDeliveryPickUpStore(pickUpStoreId))
  return store === undefined && sameId(known?.pickUpStoreId, pickUpStoreId) ? known?.pickupStore : store
}

/**
 * The order that a query names by its id or by its pay order's number. It shows without its payment and store too; what
 * is `known` of them stays when they can't be read again.
 */
export async function readOrder(
  { id, payOrderNo }: { id?: string; payOrderNo?: string },
  known?: DetailedOrder,
): Promise<DetailedOrder | undefined> {
  const alike = currentTone()
  const orderId = id || (payOrderNo && (await unwrap(getOrder({ no: payOrderNo })))?.merchantOrderId)
  const order = await alike(() => unwrap(getOrderDetail(orderId || 0)))
  if (!order) return undefined
  attachOrderButtons(order)
  const [payOrder, pickupStore] = await alike(() => Promise.all([payOrderOf(order, known), storeOf(order, known)]))
  return { ...order, payOrder, paymentDetail: buildPaymentDetail(order, payOrder ?? {}), pickupStore }
}
