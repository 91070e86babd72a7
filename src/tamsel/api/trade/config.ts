/*
 * Fetches the trade settings with one GET request that takes no parameters and passes the
 * `NO_LOADING` options along with it.
 */
import { NO_LOADING } from '@/tamsel/api/options'
import { request } from '@/tamsel/request'

export interface TradeConfig {
  afterSaleRefundReasons: string[]
  afterSaleReturnReasons: string[]
  brokerageWithdrawMinPrice?: number
  brokerageFrozenDays?: number
  /** The `WITHDRAW_TYPE` codes on offer, as numbers. */
  brokerageWithdrawTypes?: number[] | null
}

export const getTradeConfig = () =>
  request<TradeConfig>({ url: '/trade/config/get', method: 'GET', custom: NO_LOADING })
