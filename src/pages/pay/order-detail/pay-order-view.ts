import type { Query } from '@/kit/pages'
import { type PayOrder, PayOrderStatus, PayOrderType } from '@/tamsel/api/pay/order'
import { formatDateText } from '@/tamsel/helper/date'
import { textOf } from '@/tamsel/helper/text'
import { benefitOrderRoute, filmOrderRoute, payOrderListRoute } from '@/tamsel/platform/pay/routes'

interface StatusView {
  label: string
  description: string
  tone: 'waiting' | 'success' | 'refund' | 'closed' | 'processing'
  icon: string
}

const STATUS_VIEWS: Record<number, StatusView> = {
  [PayOrderStatus.WAITING]: { label: '待支付', description: '订单尚未完成支付', tone: 'waiting', icon: '…' },
  [PayOrderStatus.PAID]: { label: '支付成功', description: '订单已支付，服务正在处理中', tone: 'success', icon: '✓' },
  // The selector after the arrow keeps phones from drawing it as an emoji.
  [PayOrderStatus.REFUNDED]: { label: '已退款', description: '订单款项已原路退回', tone: 'refund', icon: '↩\uFE0E' },
  [PayOrderStatus.CLOSED]: { label: '已关闭', description: '订单已关闭', tone: 'closed', icon: '×' },
}

const PROCESSING: StatusView = {
  label: '处理中',
  description: '订单状态正在同步，请稍后刷新',
  tone: 'processing',
  icon: '…',
}

/** WeChat's order centre has named the trade number in several ways. */
export const tradeNumberOf = ({ outTradeNo, out_trade_no, tradeNo, no }: Partial<Query>) =>
  [outTradeNo, out_trade_no, tradeNo, no].map(textOf).find(Boolean)

function businessOrderRoute({ id, channelOrderType }: PayOrder) {
  const type = Number(channelOrderType)
  if (id && type === PayOrderType.RIGHTS_PRODUCT) return benefitOrderRoute(id)
  if (id && type === PayOrderType.FILM) return filmOrderRoute(id)
  return payOrderListRoute(channelOrderType)
}

export const payOrderView = (order: PayOrder) => ({
  status: STATUS_VIEWS[order.status] ?? PROCESSING,
  subject: order.subject || 'Pelvanto订单',
  body: order.body,
  price: order.price,
  facts: {
    商户订单号: order.merchantOrderId || '--',
    支付单号: order.no || '--',
    支付时间: formatDateText(order.successTime) || '--',
  },
  paidPrice: order.channelPrice ?? order.price,
  businessOrder: businessOrderRoute(order),
})
