// What the after-sale pages have in common.
import { AFTER_SALE_STATUS, AFTER_SALE_WAY } from '@/tamsel/api/trade/after-sale'

const { ACCEPTED, RETURN_SENT, AWAITING_REFUND, REFUNDED, WITHDRAWN, REFUSED, RETURN_REFUSED } = AFTER_SALE_STATUS

export const NO_ORDER_TEXT = '缺少订单信息，请检查'

/** Ended without a refund. */
export const FAILED_STATUSES: number[] = [WITHDRAWN, REFUSED, RETURN_REFUSED]

export const wayText = (way: number) => (way === AFTER_SALE_WAY.REFUND_ONLY ? '仅退款' : '退款退货')

/** Among "提交申请", "处理中" and "完成". A refund that is on its way already counts as the last. */
export function reachedStep(status: number) {
  if ([AWAITING_REFUND, REFUNDED, ...FAILED_STATUSES].includes(status)) return 2
  return status === ACCEPTED || status === RETURN_SENT ? 1 : 0
}
