import type { OrderConfirmPayload, OrderDraft } from '@/tamsel/api/trade/order'
import { parseJsonText } from '@/tamsel/helper/json'
import { isRecord } from '@/tamsel/helper/record'
import type { DeliverySelection } from './delivery'

const isPayload = (value: unknown): value is OrderConfirmPayload =>
  isRecord(value) && Array.isArray(value.items) && value.items.length > 0 && value.items.every(isRecord)

/** Nothing for a text that is no JSON or names no goods. */
export function parsePayload(json = '') {
  const payload = parseJsonText(json)
  return isPayload(payload) ? payload : undefined
}

export const orderDraft = (payload: OrderConfirmPayload, delivery: DeliverySelection): OrderDraft => ({
  items: payload.items,
  couponId: payload.couponId,
  combinationActivityId: payload.combinationActivityId,
  combinationHeadId: payload.combinationHeadId,
  seckillActivityId: payload.seckillActivityId,
  pointActivityId: payload.pointActivityId,
  deliveryType: delivery.deliveryType,
  addressId: delivery.addressInfo?.id,
  pickUpStoreId: delivery.pickUpInfo?.id,
  receiverName: delivery.receiverName,
  receiverMobile: delivery.receiverMobile,
  pointStatus: false,
})
