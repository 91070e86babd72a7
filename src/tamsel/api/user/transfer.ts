// Balance transfers and codes. No screen reads their answers, so those stay untyped.
import { type PageQuery, request } from '@/tamsel/request'

/** @public */
export const getAccountInfo = (data?: object) => request({ url: '/member/transfer/get-user-info', data })

/** @public */
export const apply = (data: object) => request({ url: '/member/transfer/start', method: 'POST', data })

/** @public */
export const getListPage = (data: PageQuery) => request({ url: '/member/transfer/page', data })

/** @public */
export const getOrder = (data: object) => request({ url: '/member/transfer/get', data })

/** @public */
export const getAccountListPage = (data: PageQuery) => request({ url: '/member/transfer-person/page', data })

/** @public */
export const rechargeCode = (data: object) => request({ url: '/member/account/recharge-by-code', method: 'POST', data })

/** @public */
export const OpenVipCode = (data: object) => request({ url: '/member/user-vip/open-vip-by-code', method: 'POST', data })
