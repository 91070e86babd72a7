/*
 * Builds the member card calls for products, posting regions, orders and signing from one factory.
 * Method, path and options are fixed when the module loads; the caller's record is added at each
 * call.
 */
import { type RequestCustom, request } from '@/tamsel/request'

/**
 * The path must come without a leading slash, as the template adds it. The record travels as
 * `data` for GET too, and a call without one sends undefined. Leaving out `custom` keeps the
 * defaults of `request`.
 */
const operation = (method: 'GET' | 'POST', path: string, custom?: Partial<RequestCustom>) => (data?: object) =>
  request({ url: `/member-card/${path}`, method, data, custom })

/** @public */
export const getPhoneSelect = operation('POST', 'member-card-product/phone-select')
/** @public */
export const getProductPage = operation('GET', 'member-card-product/page')
/** @public */
export const getProductDetail = operation('GET', 'member-card-product/get')

/**
 * The regions that a card can be posted to.
 * @public
 */
export const getAdressTree = operation('GET', 'member-card-post-info/tree')

/** @public */
export const createCardOrder = operation('POST', 'member-card-order/create', { loadingMsg: '下单中' })
/** @public */
export const getOrderList = operation('GET', 'member-card-order/page')
/** @public */
export const getOrderDetail = operation('GET', 'member-card-order/get')
/** @public */
export const getIndexInfo = operation('GET', 'member-card-order/info')

/** @public */
export const createSign = operation('POST', 'member-card-sign-day/sign')
/** @public */
export const getSigninfo = operation('POST', 'member-card-sign-day/info')
/** @public */
export const getSigngrant = operation('POST', 'member-card-sign-day/grant')
