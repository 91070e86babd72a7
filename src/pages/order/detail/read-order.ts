import { getOrder } from '@/tamsel/api/pay/order'
import { getDeliveryPickUpStore } from '@/tamsel/api/trade/delivery'
import { getOrderDetail, type TradeOrder } from '@/tamsel/api/trade/order'
import { attachOrderButtons } from '@/tamsel/mall/order-state'
import { currentTone, dataOf, unwrap } from '@/tamsel/request'
import { buildPaymentDetail, type OrderPaymentDetail } from './payment-detail'

export type DetailedOrder = TradeOrder & { paymentDetail: OrderPaymentDetail }

async function payOrderOf({ payOrderId }: TradeOrder) {
  if (!payOrderId) return {}
  const payOrder = await dataOf(getOrder(payOrderId))
  if (!payOrder) console.warn('[Order] 读取支付明细失败')
  return payOrder ?? {}
}

const storeOf = ({ pickUpStoreId }: TradeOrder) =>
  pickUpStoreId ? dataOf(getDeliveryPickUpStore(pickUpStoreId)) : undefined

/** The order that a query names by its id or by its pay order's number. It shows without its payment and store too. */
export async function readOrder({ id, payOrderNo }: { id?: string; payOrderNo?: string }) {
  const alike = currentTone()
  const orderId = id || (payOrderNo && (await unwrap(getOrder({ no: payOrderNo })))?.merchantOrderId)
  const order = await alike(() => unwrap(getOrderDetail(orderId || 0)))
  if (!order) return undefined
  attachOrderButtons(order)
  const [payOrder, pickupStore] = await alike(() => Promise.all([payOrderOf(order), storeOf(order)]))
  return { ...order, paymentDetail: buildPaymentDetail(order, payOrder), pickupStore }
}
