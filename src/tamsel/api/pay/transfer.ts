import { type Id, request } from '@/tamsel/request'

/** Has the backend ask after a transfer that the member has just confirmed in WeChat. */
export const syncTransfer = (id: Id) => request<boolean>({ url: '/pay/transfer/sync', method: 'GET', params: { id } })
