import type { Address } from '@/tamsel/api/member/address'
import { NO_LOADING, SILENT } from '@/tamsel/api/options'
import type { MemberCoupon } from '@/tamsel/api/promotion/coupon'
import { fieldsOf } from '@/tamsel/helper/record'
import { type Id, type PageQuery, type PageResult, request, requestList } from '@/tamsel/request'

/** @public */
export { getSettlementProduct } from '@/tamsel/api/product/spu'

export const MALL_ORDER_STATUS = { UNPAID: 0, UNDELIVERED: 10, DELIVERED: 20, RECEIVED: 30, CLOSED: 40 } as const

export const ORDER_DELIVERY_TYPE = { EXPRESS: 1, PICK_UP: 2 } as const

export const ORDER_ITEM_AFTER_SALE_STATUS = { NONE: 0, REFUNDING: 10, REFUNDED: 20 } as const

export interface LineProperty {
  propertyName?: string
  valueName: string
}

export interface OrderDraftItem {
  skuId: Id
  count: number
  /** The cart row that the order takes the place of. */
  cartId?: Id
  categoryId?: Id
}

/** What is bought, and under which activity or coupon. */
interface Purchase {
  items: OrderDraftItem[]
  couponId?: Id
  combinationActivityId?: Id
  /** The group to join; without one the buyer opens a new group. */
  combinationHeadId?: Id | null
  seckillActivityId?: Id
  pointActivityId?: Id
}

/** The JSON text in the query key `data` of the order confirm page. */
export interface OrderConfirmPayload extends Purchase {
  order_type?: 'goods'
  buy_type?: 'seckill' | 'point'
  remark?: string
}

export interface OrderDraft extends Purchase {
  deliveryType: number
  addressId?: Id
  pickUpStoreId?: Id
  receiverName?: string
  receiverMobile?: string
  pointStatus: boolean
}

export interface SettlementItem {
  skuId: Id
  spuId: Id
  spuName: string
  picUrl: string
  properties: LineProperty[]
  /** Of one piece, before any discount. */
  price: number
  count: number
}

export interface OrderPrice {
  totalPrice: number
  deliveryPrice: number
  couponPrice: number
  /** Taken off by activities. */
  discountPrice: number
  /** Taken off by member prices. */
  vipPrice: number
  payPrice: number
}

export type SettlementCoupon = MemberCoupon & { match: boolean; mismatchReason?: string }

/** One of the activities behind `discountPrice`. */
export interface SettlementPromotion {
  id: Id
  name: string
  description: string
  discountPrice: number
}

export interface SettlementResult {
  /** A `PROMOTION_TYPE`; only a normal order takes coupons. */
  type: number
  items: SettlementItem[]
  price: OrderPrice
  usePoint: number
  coupons?: SettlementCoupon[]
  promotions?: SettlementPromotion[]
  /** The address that was priced: the member's default one when the draft named none. */
  address?: Address | null
}

export interface TradeOrderItem extends SettlementItem {
  id: Id
  /** Paid for the whole line. */
  payPrice: number
  commentStatus: boolean
  /** A line without one has no after-sale. */
  afterSaleStatus?: number | null
  afterSaleId?: Id | null
  status_text?: string
}

export type OrderButton = 'cancel' | 'pay' | 'combination' | 'express' | 'confirm' | 'comment' | 'delete'

export interface TradeOrder extends OrderPrice {
  id: Id
  no: string
  /** A `PROMOTION_TYPE`. */
  type: number
  status: number
  payStatus: boolean
  commentStatus: boolean
  items: TradeOrderItem[]
  productCount: number
  pointPrice: number
  refundPrice: number
  createTime: number
  payOrderId?: Id | null
  payChannelName?: string | null
  payTime?: number | null
  deliveryType: number
  receiverName: string
  receiverMobile: string
  /** 0 for an order without a delivery address. */
  receiverAreaId: number
  receiverAreaName: string
  receiverDetailAddress: string
  pickUpStoreId?: Id | null
  pickUpVerifyCode?: string | null
  combinationRecordId?: Id | null
  logisticsNo?: string | null
  logisticsName?: string | null
  /** Set on the phone, by `attachOrderButtons`. */
  buttons?: OrderButton[]
}

export type OrderPageQuery = PageQuery & { status?: number; commentStatus?: boolean | null }

export interface OrderCount {
  unpaidCount: number
  undeliveredCount: number
  deliveredCount: number
  uncommentedCount: number
  afterSaleCount: number
}

export interface ExpressTrack {
  title: string
  content: string
  time: number
}

export interface OrderItemCommentDraft {
  orderItemId: Id
  anonymous: boolean
  descriptionScores: number
  benefitScores: number
  content: string
  picUrls: string[]
  images?: string[]
}

/** Without its lines, an order or a settlement is nothing to show or to pay. */
const WITH_LINES = { ...NO_LOADING, expects: (data: unknown) => Array.isArray(fieldsOf(data).items) }

export const settlementOrder = (data: OrderDraft) =>
  request<SettlementResult>({ url: '/trade/order/settlement', method: 'POST', data, custom: WITH_LINES })

/** `payOrderId` is 0 or absent when nothing is left to pay. */
export const createOrder = (data: OrderDraft & { remark?: string }) =>
  request<{ id: Id; payOrderId?: Id | null }>({ url: '/trade/order/create', method: 'POST', data })

/** With `sync` the backend first asks the pay channel, so that an order paid a moment ago shows as paid. */
export const getOrderDetail = (id: Id, sync?: boolean) =>
  request<TradeOrder>({ url: '/trade/order/get-detail', method: 'GET', params: { id, sync }, custom: WITH_LINES })

export const getOrderPage = (params: OrderPageQuery) =>
  request<PageResult<TradeOrder>>({ url: '/trade/order/page', method: 'GET', params, custom: NO_LOADING })

export const getOrderCount = () => request<OrderCount>({ url: '/trade/order/get-count', method: 'GET', custom: SILENT })

export const cancelOrder = (id: Id) =>
  request<boolean>({ url: '/trade/order/cancel', method: 'DELETE', params: { id } })

export const receiveOrder = (id: Id) => request<boolean>({ url: '/trade/order/receive', method: 'PUT', params: { id } })

export const deleteOrder = (id: Id) =>
  request<boolean>({ url: '/trade/order/delete', method: 'DELETE', params: { id } })

export const getOrderExpressTrackList = (id: Id) =>
  requestList<ExpressTrack>({ url: '/trade/order/express-track-list', method: 'GET', params: { id } })

export const createOrderItemComment = (data: OrderItemCommentDraft) =>
  request<Id>({ url: '/trade/order/item-comment/create', method: 'POST', data })
