import { type ApiClientOptions, apiClient, type Id, type PageQuery, type PageResult } from '@/tamsel/request'
import { NO_LOADING, NUMBERED } from '../options'
import type { Decimal } from '../values'

// Prices are whole fen. The shop resells for several providers, so one fact can come under several names; those
// stand together, the preferred one first.

export const RIGHTS_PRODUCT_TYPE = { CARD: 1, DIRECT: 2 } as const

export const RIGHTS_PAY_STATUS = { UNPAID: 0, CANCELLED: 2, REFUNDED: 3 } as const

export const RIGHTS_ORDER_STATUS = {
  UNPAID: 0,
  RECHARGING: 10,
  FAILED: 20,
  REFUNDING: 30,
  CANCELLED: 40,
  PARTLY_DONE: 90,
  DONE: 100,
} as const

export const RIGHTS_AFTER_SALE_STATUS = { REQUESTED: 10, REFUNDING: 15, REFUNDED: 20, REFUND_FAILED: 25 } as const

const BROWSING = { auth: false, ...NO_LOADING }

// Catalogue

export interface RightsInstructions {
  /** About the category itself. */
  instructions?: string
  /** About its direct-recharge products. */
  productDescription?: string
  /** About its card products. */
  productDescriptionCard?: string
}

export interface RightsCategory {
  id?: Id
  categoryId?: Id

  name: string
  subName?: string
  label?: string

  picUrl?: string
  image?: string
  icon?: string

  instructions?: string | RightsInstructions
  introductions?: string | RightsInstructions

  children?: RightsCategory[]
  products?: RightsProductRecord[]
}

export interface RightsProductRecord {
  id: Id
  thirdProductId?: Id
  categoryId?: Id
  name?: string
  specName?: string
  status?: number

  /** A `RIGHTS_PRODUCT_TYPE`. */
  type?: number | string
  productType?: number | string

  description?: string
  introduction?: string

  picUrl?: string
  image?: string
  imgUrl?: string
  logo?: string
  icon?: string
  cover?: string

  vipPrice?: number
  price?: number

  facePrice?: number
  marketPrice?: number

  totalDiscountAmount?: number
  vipDiscountAmount?: number
  savePrice?: number

  stock?: number
  stockNum?: number

  /** For how many hours after the purchase a card secret is guaranteed. */
  thirdCardWarrantyHour?: number
}

/** Each row is a product, or a category with its `products`. */
type RightsProductRows = (RightsProductRecord | RightsCategory)[]

export type RightsProductList =
  RightsProductRows | { list?: RightsProductRows; records?: RightsProductRows; data?: RightsProductRows }

export const getCategoryList = (query: { parentId?: Id } = {}) =>
  apiClient.get<RightsCategory[]>('/rights/category/list', query, BROWSING)

export const searchCategory = (query: { keyword?: string } = {}) =>
  apiClient.get<RightsCategory[]>('/rights/category/search', query, BROWSING)

/** @public */
export const getCategory = (query: object = {}) =>
  apiClient.get<RightsCategory>('/rights/category/get', query, BROWSING)

export const getProductList = (query: PageQuery & { categoryId?: Id; name?: string }, options?: ApiClientOptions) =>
  apiClient.get<RightsProductList>('/rights/product/list', query, { ...NO_LOADING, ...options })

// Orders

export interface RightsOrderConfig {
  computePayEnabled: boolean
  /** The largest share of an order that compute may pay, in percent. */
  computeComboMaxRate: number
}

export interface RightsOrderRequest {
  productId: Id
  /** The count. */
  number: number
  /** The account to credit; direct-recharge products only. */
  rechargeAccount?: string
}

export interface RightsOrderPreview {
  product?: RightsProductRecord
  category?: RightsCategory
}

export interface CreatedRightsOrder {
  id?: Id
  orderId?: Id

  payOrderId?: Id
  payOrderIdStr?: string
  payOrderNo?: Id
}

export interface RightsOrder extends RightsOrderPreview {
  id: Id
  payOrderId?: Id
  payStatus?: number | null
  orderStatus?: number | null
  afterSaleStatus?: number | null
  /** A proof of payment to the personal QR code waits for review. */
  personalQrReview?: boolean
  rechargeAccount?: string
  number?: number
  createTime?: number | string
  /** Set while an unpaid order is due to close by itself. */
  closeTimeStamp?: number

  no?: string
  orderNo?: string

  /** These four stand in for an absent `product`. */
  productName?: string
  picUrl?: string
  productType?: number | string
  description?: string

  orderAmount?: number
  paymentAmount?: number
  platformDiscountAmount?: number
  /** The cash paid through the pay channel. */
  channelPrice?: number
  /** What the compute in `computeAmount` was worth. */
  computeDeductPrice?: number
  computeAmount?: Decimal
  channelRefundPrice?: number
  refundComputeAmount?: Decimal

  /** The card secret: a JSON text, its object, or the bare password. */
  thirdCard?: string | Record<string, unknown> | null

  /** The end of the card secret's warranty. */
  thirdCardWarrantyPeriod?: number | string
  guaranteeEndTime?: number | string
  exchangeExpireTime?: number | string
  expireTime?: number | string

  thirdErrorMsg?: string
  endMsg?: string
  refundDesc?: string
}

export const getOrderConfig = () => apiClient.get<RightsOrderConfig>('/rights/order/config', undefined, BROWSING)

export const preCreateOrder = (order: RightsOrderRequest, options?: ApiClientOptions) =>
  apiClient.post<RightsOrderPreview>('/rights/order/pre-create', order, options)

/** A bare id in the answer is the pay order's. */
export const createOrder = (order: RightsOrderRequest & { clientRequestNo: string }) =>
  apiClient.post<CreatedRightsOrder | Id>('/rights/order/create', order, NUMBERED)

export const getOrder = (query: { id: Id }, options?: ApiClientOptions) =>
  apiClient.get<RightsOrder>('/rights/order/get', query, { ...NO_LOADING, ...options })

export const getOrderPage = (query: PageQuery & { orderStatus?: number }) =>
  apiClient.get<PageResult<RightsOrder>>('/rights/order/page', query, NO_LOADING)

export const cancelOrder = (query: { id: Id }) => apiClient.get('/rights/order/cancel-order', query)

/** @public */
export const getCardSecret = (query: object, options?: ApiClientOptions) =>
  apiClient.get('/rights/card-secret/get', query, { ...NO_LOADING, ...options })
