import { AFTER_SALE_WAY } from '@/tamsel/api/trade/after-sale'
import type { TradeConfig } from '@/tamsel/api/trade/config'
import { getOrderDetail, MALL_ORDER_STATUS } from '@/tamsel/api/trade/order'
import { sameId } from '@/tamsel/helper/id'
import { unwrap } from '@/tamsel/request'

const { REFUND_ONLY, RETURN_AND_REFUND } = AFTER_SALE_WAY

/** What has not been shipped cannot be sent back. */
const offeredWays = (status: number) =>
  status === MALL_ORDER_STATUS.UNDELIVERED ? [REFUND_ONLY] : [REFUND_ONLY, RETURN_AND_REFUND]

export const reasonsFor = (way: number, config?: TradeConfig) =>
  (way === REFUND_ONLY ? config?.afterSaleRefundReasons : config?.afterSaleReturnReasons) ?? []

/** The line and what can be asked for it. */
export async function readApplication(orderId: string, itemId: string) {
  const order = await unwrap(getOrderDetail(orderId))
  const line = order?.items?.find(({ id }) => sameId(id, itemId))
  return line && { line, ways: offeredWays(order.status) }
}
