/*
 * Takes a refund or return request from application to its end. `createAfterSale` resolves to the
 * id that the detail, cancel, log and delivery calls then take. None of the changing calls
 * resolves to the updated record, so its new `status` has to be read again.
 */
import { NO_LOADING } from '@/tamsel/api/options'
import type { LineProperty } from '@/tamsel/api/trade/order'
import { type Id, type PageQuery, type PageResult, request, requestList } from '@/tamsel/request'

/**
 * Compare a record's `status` with these; for the page query they are joined as text, so applied
 * and accepted together are "10,20".
 */
export const AFTER_SALE_STATUS = {
  APPLIED: 10,
  ACCEPTED: 20,
  RETURN_SENT: 30,
  AWAITING_REFUND: 40,
  REFUNDED: 50,
  WITHDRAWN: 61,
  REFUSED: 62,
  RETURN_REFUSED: 63,
} as const

/** Records carry the way as a number; an application sends it as text. */
export const AFTER_SALE_WAY = { REFUND_ONLY: 10, RETURN_AND_REFUND: 20 } as const

export interface AfterSale {
  id: Id
  no: string
  status: number
  way: number
  spuName: string
  picUrl: string
  properties: LineProperty[]
  count: number
  refundPrice: number
  applyReason: string
  applyDescription?: string
  createTime: number
  updateTime: number
  /** Set on the phone, by `attachAfterSaleButtons`. */
  buttons?: ('cancel' | 'delivery')[]
}

export interface AfterSaleApplication {
  /**
   * The id of one order line, not of the order, so each application covers a single line.
   */
  orderItemId: Id
  refundPrice: number
  /**
   * Text here, "20" for a return with refund, while `AfterSale.way` holds the number 20; a strict
   * comparison of the two fails.
   */
  way: string
  applyReason: string
  applyDescription?: string
  applyPicUrls?: string[]
}

export interface AfterSaleLog {
  id: Id
  content: string
  createTime: number
}

/** `statuses` are codes joined by ","; the empty text asks for all. */
export const getAfterSalePage = (params: PageQuery & { statuses?: string }) =>
  request<PageResult<AfterSale>>({ url: '/trade/after-sale/page', method: 'GET', params, custom: NO_LOADING })

export const createAfterSale = (data: AfterSaleApplication) =>
  request<Id>({ url: '/trade/after-sale/create', method: 'POST', data })

export const getAfterSale = (id: Id) =>
  request<AfterSale>({ url: '/trade/after-sale/get', method: 'GET', params: { id } })

export const cancelAfterSale = (id: Id) =>
  request<boolean>({ url: '/trade/after-sale/cancel', method: 'DELETE', params: { id } })

export const getAfterSaleLogList = (afterSaleId: Id) =>
  requestList<AfterSaleLog>({ url: '/trade/after-sale-log/list', method: 'GET', params: { afterSaleId } })

/**
 * `id` is the after-sale record's, as `createAfterSale` returned it; the logistics fields describe
 * the parcel.
 */
export const deliveryAfterSale = (data: { id: Id; logisticsId: Id; logisticsNo: string }) =>
  request<boolean>({ url: '/trade/after-sale/delivery', method: 'PUT', data })
