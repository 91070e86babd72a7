import { AFTER_SALE_WAY } from '@/tamsel/api/trade/after-sale'
import type { TradeConfig } from '@/tamsel/api/trade/config'
import {
  getOrderDetail,
  MALL_ORDER_STATUS,
  ORDER_ITEM_AFTER_SALE_STATUS,
  type TradeOrder,
} from '@/tamsel/api/trade/order'
import { sameId } from '@/tamsel/helper/id'
import { dataOf, type Id } from '@/tamsel/request'
import { readOrder } from '../../detail/read-order'

const { REFUND_ONLY, RETURN_AND_REFUND } = AFTER_SALE_WAY
const { NONE } = ORDER_ITEM_AFTER_SALE_STATUS

/** What has not been shipped cannot be sent back. */
const offeredWays = (status: number) =>
  status === MALL_ORDER_STATUS.UNDELIVERED ? [REFUND_ONLY] : [REFUND_ONLY, RETURN_AND_REFUND]

export const reasonsFor = (way: number, config?: TradeConfig) =>
  (way === REFUND_ONLY ? config?.afterSaleRefundReasons : config?.afterSaleReturnReasons) ?? []

const lineOf = (order: TradeOrder | null | undefined, itemId: Id) => order?.items?.find(({ id }) => sameId(id, itemId))

/** The line and what can be asked for it. */
export async function readApplication(orderId: string, itemId: string) {
  const order = await readOrder({ id: orderId })
  const line = lineOf(order, itemId)
  return order && line && { order, line, ways: offeredWays(order.status) }
}

export async function hasAfterSale(orderId: Id, itemId: Id) {
  const line = lineOf(await dataOf(getOrderDetail(orderId)), itemId)
  return (line?.afterSaleStatus ?? NONE) !== NONE
}
