import { NUMBERED } from '@/tamsel/api/options'
import { type ApiClientOptions, apiClient, type Id, type PageQuery, type PageResult } from '@/tamsel/request'

export const EXPRESS_PAY_STATUS = { PAID: 10, CLOSED: 20 } as const
/** Both mean that the order is closed, but a payment outweighs `LAPSED`. */
export const EXPRESS_ORDER_STATUS = { CLOSED: 40, LAPSED: 50 } as const
export const PICKUP_TIME_TYPE = { AS_SOON_AS_POSSIBLE: 0, APPOINTMENT: 1 } as const

type PartyField = 'Name' | 'Mobile' | 'Province' | 'City' | 'District' | 'Address' | 'FullAddress'

/** The one body of quote, coupon quote and order. */
export interface ExpressOrderPayload extends Record<`${'sender' | 'receiver'}${PartyField}`, string> {
  itemTitle: string
  /** Kilograms. */
  goodsWeight: string
  goodsCount: number
  /** Cubic metres; empty when the parcel has no size. */
  goodsVolume: string
  productId: number
  preOrderToken?: string
  serviceType: string
  itemCode?: string
  itemId?: Id
  itemVersion?: Id
  designatedProviderId?: Id
  timeType: number
  /** "2026-03-01 09:00:00"; empty without an appointment. */
  appointStartTime: string
  appointEndTime: string
  couponUserIds: Id[]
}

export interface CourierOffer {
  itemCode?: string
  itemId?: Id
  itemVersion?: Id
  serviceType?: string
  providerCode?: string
  providerName?: string
  serviceName?: string
  designatedProviderId?: Id
  /** Yuan. */
  estimatePrice?: number
  /** Only `false` forbids choosing it. */
  selectable?: boolean
}

export interface ExpressQuote {
  available?: boolean
  unavailableReason?: string
  preOrderToken?: string
  /** The price in yuan. */
  agentDeductedAmount?: number
  serviceType?: string
  serviceItemList?: CourierOffer[]
  /** The only offer, when there is no list. */
  selectedItemCode?: string
  selectedItemId?: Id
  selectedItemVersion?: Id
}

export interface ExpressCoupon {
  id: Id
  name: string
  couponPrice: number
  match: boolean
  mismatchReason?: string
}

export interface ExpressCouponQuote {
  /** Fen: the price after the chosen coupon, and what that coupon takes off. */
  cashPrice: number
  couponPrice: number
  coupons?: ExpressCoupon[]
}

export interface ExpressOrder {
  /** Also the `orderNo` by which it is read back. */
  id: Id
  payOrderId?: Id
  payStatus?: number
  orderStatus?: number
  paymentAmount?: number
  payDeadlineTime?: number | string
  /** Seconds, milliseconds or a date text. */
  createTime?: number | string
  /** Set while a payment proof awaits its review. */
  personalQrReview?: unknown
}

export interface ExpressConfig {
  /** The percent of a price that compute may pay. */
  computeComboMaxRate?: number
}

export const createPreOrder = (shipment: ExpressOrderPayload) =>
  apiClient.post<ExpressQuote>('express/pre-order/create', shipment)

export const quoteCoupon = (shipment: ExpressOrderPayload) =>
  apiClient.post<ExpressCouponQuote>('express/order/coupon-quote', shipment)

/** A quote is ordered once: its token is the request's number. */
export const createOrder = (shipment: ExpressOrderPayload) =>
  apiClient.post<ExpressOrder>('express/order/create', shipment, NUMBERED)

export const getOrder = (orderNo: Id) => apiClient.get<ExpressOrder>('express/order/get', { orderNo })

/** @public */
export const getOrderPage = (query: PageQuery) => apiClient.get<PageResult<ExpressOrder>>('express/order/page', query)

/** @public */
export const getOrderTrack = (orderNo: Id) => apiClient.get('express/order/track', { orderNo })

/** @public */
export const cancelOrder = (orderNo: Id) => apiClient.get('express/order/cancel', { orderNo })

export const getExpressConfig = (options: ApiClientOptions = {}) =>
  apiClient.get<ExpressConfig>('express/config/app', {}, options)
