// What the after-sale pages have in common.
import { AFTER_SALE_STATUS, AFTER_SALE_WAY, getAfterSale } from '@/tamsel/api/trade/after-sale'
import { dataOf, type Id } from '@/tamsel/request'

const { ACCEPTED, RETURN_SENT, AWAITING_REFUND, REFUNDED, WITHDRAWN, REFUSED, RETURN_REFUSED } = AFTER_SALE_STATUS

export const NO_ORDER_TEXT = '缺少订单信息，请检查'

/** Ended without a refund. */
export const FAILED_STATUSES: number[] = [WITHDRAWN, REFUSED, RETURN_REFUSED]

/** The buyer has told how the goods come back, whatever became of them since. */
export const RETURN_FILED_STATUSES: number[] = [RETURN_SENT, AWAITING_REFUND, REFUNDED, RETURN_REFUSED]

/** Asks the backend. Without an answer it has not. */
export async function hasReached(id: Id, statuses: readonly number[]) {
  const afterSale = await dataOf(getAfterSale(id))
  return !!afterSale && statuses.includes(afterSale.status)
}

export const wayText = (way: number) => (way === AFTER_SALE_WAY.REFUND_ONLY ? '仅退款' : '退款退货')

/** Among "提交申请", "处理中" and "完成". A refund that is on its way already counts as the last. */
export function reachedStep(status: number) {
  if ([AWAITING_REFUND, REFUNDED, ...FAILED_STATUSES].includes(status)) return 2
  return status === ACCEPTED || status === RETURN_SENT ? 1 : 0
}
