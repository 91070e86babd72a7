import { type RequestCustom, request } from '@/tamsel/request'

const operation = (method: 'GET' | 'POST', path: string, custom?: Partial<RequestCustom>) => (data?: object) =>
  request({ url: `/member-card/${path}`, method, data, custom })

export const getPhoneSelect = operation('POST', 'member-card-product/phone-select')
export const getProductPage = operation('GET', 'member-card-product/page')
export const getProductDetail = operation('GET', 'member-card-product/get')

/** The regions that a card can be posted to. */
export const getAdressTree = operation('GET', 'member-card-post-info/tree')

export const createCardOrder = operation('POST', 'member-card-order/create', { loadingMsg: '下单中' })
export const getOrderList = operation('GET', 'member-card-order/page')
export const getOrderDetail = operation('GET', 'member-card-order/get')
export const getIndexInfo = operation('GET', 'member-card-order/info')

export const createSign = operation('POST', 'member-card-sign-day/sign')
export const getSigninfo = operation('POST', 'member-card-sign-day/info')
export const getSigngrant = operation('POST', 'member-card-sign-day/grant')
