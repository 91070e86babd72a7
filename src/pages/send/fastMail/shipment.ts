// One recipient, with a parcel, a quote, an order and a payment of their own.
import {
  type CourierOffer,
  EXPRESS_ORDER_STATUS,
  EXPRESS_PAY_STATUS,
  type ExpressCouponQuote,
  type ExpressOrder,
  type ExpressOrderPayload,
  type ExpressQuote,
} from '@/tamsel/api/express'
import { sameId } from '@/tamsel/helper/id'
import { yuanToFen } from '@/tamsel/helper/money'
import type { Id } from '@/tamsel/request'
import type { ParcelInfo } from './parcel'
import type { ShipmentParty } from './party'

export const ORDER_CLOSED = '原订单已关闭，请重新获取报价'

export const SHIPMENT_ORDER_FIELDS = [
  'id',
  'payOrderId',
  'payStatus',
  'orderStatus',
  'paymentAmount',
  'payDeadlineTime',
  'createTime',
  'personalQrReview',
] as const

export interface Shipment {
  /** "shipment-3" */
  clientId: string
  address: ShipmentParty | null
  parcel: ParcelInfo | null
  quote: ExpressQuote | null
  selectedService: CourierOffer | null
  couponQuote: ExpressCouponQuote | null
  couponId: Id | null
  order: ExpressOrder | null
  /** What went out to be ordered and has had no answer. The next try sends it again, as it is. */
  unanswered: ExpressOrderPayload | null
  /** This recipient's last failure. */
  error: string
  /** Counts the quote's resets. */
  revision: number
}

export type ShipmentOrderState = 'uncreated' | 'reviewing' | 'closed' | 'paid' | 'pending'

const UNQUOTED = { quote: null, selectedService: null, couponQuote: null, couponId: null, error: '' }

export const createShipment = (clientId: string, address: ShipmentParty | null = null): Shipment => ({
  clientId,
  address,
  parcel: null,
  ...UNQUOTED,
  order: null,
  unanswered: null,
  revision: 0,
})

export function definedFields<Source extends object, Field extends keyof Source>(
  source: Source,
  fields: readonly Field[],
) {
  const defined = fields.filter(field => source[field] !== undefined)
  return Object.fromEntries(defined.map(field => [field, source[field]])) as Pick<Source, Field>
}

export function shipmentOrderState(order: ExpressOrder | null): ShipmentOrderState {
  if (!order) return 'uncreated'
  if (order.personalQrReview) return 'reviewing'
  const [payStatus, orderStatus] = [Number(order.payStatus), Number(order.orderStatus)]
  if (orderStatus === EXPRESS_ORDER_STATUS.CLOSED || payStatus === EXPRESS_PAY_STATUS.CLOSED) return 'closed'
  if (payStatus === EXPRESS_PAY_STATUS.PAID) return 'paid'
  return orderStatus === EXPRESS_ORDER_STATUS.LAPSED ? 'closed' : 'pending'
}

export const isPaid = ({ order }: Shipment) => shipmentOrderState(order) === 'paid'

export const isInReview = ({ order }: Shipment) => shipmentOrderState(order) === 'reviewing'

/** Ordered, or perhaps so: nothing of it can be changed any more. */
export const isFixed = ({ order, unanswered }: Shipment) => Boolean(order || unanswered)

/** Ordered, or priced to the last fen. */
export function isReady(shipment: Shipment) {
  const { quote, selectedService, couponQuote, error } = shipment
  return isFixed(shipment) || Boolean(quote?.preOrderToken && selectedService && couponQuote && !error)
}

export function shipmentPriceFen({ quote, couponQuote, selectedService }: Shipment) {
  if (!quote) return null
  const yuan = selectedService?.estimatePrice ?? quote.agentDeductedAmount
  return couponQuote?.cashPrice ?? yuanToFen(yuan, { round: true }) ?? null
}

/** None while any price is unknown. */
export function totalPriceFen(shipments: Shipment[]) {
  const prices = shipments.map(shipmentPriceFen)
  return prices.includes(null) ? null : prices.reduce<number>((sum, fen) => sum + Number(fen), 0)
}

/** What has been ordered keeps its price. */
export function resetShipmentQuote(shipment: Shipment) {
  if (!isFixed(shipment)) Object.assign(shipment, UNQUOTED, { revision: shipment.revision + 1 })
}

/** Takes in an order that was read again. A closed one is dropped, so that the recipient can be ordered anew. */
export function mergeShipmentOrder(shipment: Shipment, order: ExpressOrder) {
  if (!shipment.order || !sameId(shipment.order.id, order.id)) return
  if (shipmentOrderState(order) !== 'closed') {
    shipment.order = { ...shipment.order, ...definedFields(order, SHIPMENT_ORDER_FIELDS) }
    return
  }
  shipment.order = null
  resetShipmentQuote(shipment)
  shipment.error = ORDER_CLOSED
}

/** "收件人2 · 张三" */
export function shipmentLabel(shipments: Shipment[], { clientId, address }: Shipment) {
  const position = shipments.findIndex(shipment => shipment.clientId === clientId) + 1
  return address ? `收件人${position} · ${address.name}` : `收件人${position}`
}

export const couponUsedElsewhere = (shipments: Shipment[], { clientId }: Shipment, couponId: Id) =>
  shipments.some(other => other.clientId !== clientId && sameId(other.couponId, couponId))

export const courierOfferKey = ({ itemCode, itemId, providerCode }: CourierOffer) =>
  [itemCode, itemId, providerCode].join('|')

export const courierName = (offer: CourierOffer) =>
  offer.providerName || offer.serviceName || offer.providerCode || '快递服务'
