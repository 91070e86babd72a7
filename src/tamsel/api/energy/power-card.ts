import { apiClient, type Id, type PageQuery, type PageResult, request } from '@/tamsel/request'
import { LOGIN } from '../options'
import type { Decimal } from '../values'

/** Cards that a store manager has handed to the member. */
export interface PowerCardUserOrder {
  id: Id
  orderNo?: string
  status: 'WAIT_RECEIVE' | 'COMPLETED'
  receiveDeadline?: number
  quantity: number
  /** The electricity that the cards bring together. */
  totalPowerAmount: Decimal
}

export interface PowerCardRecord {
  id: Id
  recordNo?: string
  /** "ACQUIRE" for a gain; anything else is a use. */
  recordType: string
  /** "MANAGER_TRANSFER", "STORE_MANAGER_TRANSFER", "ACTIVATION", "PURCHASE", "SYSTEM" and others. */
  sourceType?: string
  /** "SUCCESS" once booked. */
  status?: string
  quantity?: number
  occurredAt?: number
}

export interface PowerCardRecordSummary {
  acquiredQuantity: number
  usedQuantity: number
}

/** @public */
export const getActivationPage = (query: PageQuery) => apiClient.get('/energy/power-card/activation/page', query)

export const getUserOrderPage = (query: PageQuery) =>
  apiClient.get<PageResult<PowerCardUserOrder>>('/energy/power-card/user-order/page', query)

/** @public */
export const getUserOrder = (id: Id) => apiClient.get<PowerCardUserOrder>('/energy/power-card/user-order/get', { id })

export const receiveUserOrder = (id: Id) =>
  request({ url: '/energy/power-card/user-order/receive', method: 'PUT', params: { id }, custom: LOGIN })

export const getRecordPage = (query: PageQuery) =>
  apiClient.get<PageResult<PowerCardRecord>>('/energy/power-card/record/page', query)

export const getRecordSummary = () => apiClient.get<PowerCardRecordSummary>('/energy/power-card/record/summary')
