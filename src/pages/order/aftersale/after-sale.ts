// What the after-sale pages have in common.
import { showModal } from '@/kit/messages'
import { AFTER_SALE_WAY, cancelAfterSale } from '@/tamsel/api/trade/after-sale'
import { type Id, succeeds } from '@/tamsel/request'

export const NO_ORDER_TEXT = '缺少订单信息，请检查'

export const wayText = (way: number) => (way === AFTER_SALE_WAY.REFUND_ONLY ? '仅退款' : '退款退货')

/** Asks first. True when the backend has withdrawn the request. */
export async function withdraw(id: Id) {
  const { confirm } = await showModal({ title: '提示', content: '确定要取消此申请吗？' })
  return confirm && succeeds(cancelAfterSale(id))
}
