import { apiClient, type Id } from '@/tamsel/request'
import type { ListOrPage } from '../values'
import type { RechargeOrderType } from './index'

export const RECHARGE_PAYMENT_TYPE = { HOME: '1', COMPANY: '2', SHOP: '3' } as const

/** A saved phone number or electricity account. Region, carrier and payment type belong to electricity only. */
export interface RechargeAccount {
  /** Saving with an id updates that entry. */
  id?: Id
  type: RechargeOrderType
  account: string
  remark?: string
  province?: string
  city?: string
  area?: string
  /** The paying unit, such as "国家电网". */
  carrier?: string
  /** A `RECHARGE_PAYMENT_TYPE`. */
  paymentType?: string
}

export const listRechargeAccounts = (type: RechargeOrderType) =>
  apiClient.get<ListOrPage<RechargeAccount>>('recharge/account/list', { type })

export const saveRechargeAccount = (account: RechargeAccount) => apiClient.post('recharge/account/save', account)

export const deleteRechargeAccount = (id: Id) => apiClient.post('recharge/account/delete', { id })
