import type { StateTone } from '@/components/status-chip.vue'
import type { MovieOrder } from '@/tamsel/api/movie'
import { PayOrderType } from '@/tamsel/api/pay/order'
import { withQuery } from '@/tamsel/helper/query'

export interface MovieStatusView {
  label: string
  color: 'orange' | 'blue' | 'green' | 'gray'
  description: string
}

const view = (label: string, color: MovieStatusView['color'], description: string) => ({ label, color, description })

const STATUS_VIEWS = new Map<string, MovieStatusView>([
  ['PENDING_PAYMENT', view('待付款', 'orange', '请在订单有效期内完成付款')],
  ['PAID', view('支付成功', 'blue', '已收到付款，正在提交出票')],
  ['ISSUING', view('出票中', 'blue', '出票结果将更新在此页面')],
  ['ISSUED', view('已出票', 'green', '请凭取票码到影院取票')],
  ['REFUNDING', view('退款中', 'orange', '退款结果将更新在此页面')],
  ['REFUNDED', view('已退款', 'gray', '请留意原支付账户的退款记录')],
  ['CLOSED', view('已关闭', 'gray', '订单已关闭，可重新选购')],
  ['MANUAL_REVIEW', view('处理中', 'orange', '订单正在核实，请联系客服查询进度')],
  ['PERSONAL_QR_REVIEW', view('已提交，等待审核', 'orange', '付款凭证已提交，审核通过后将自动完成订单')],
])

export const movieOrderStatusView = (status: string, isInReview: unknown = false) =>
  STATUS_VIEWS.get(isInReview ? 'PERSONAL_QR_REVIEW' : status) ?? view('状态更新中', 'gray', '请稍后刷新订单')

export const STATE_TONES: Record<MovieStatusView['color'], StateTone> = {
  orange: 'amber',
  blue: 'blue',
  green: 'green',
  gray: 'grey',
}

export const awaitsPayment = (order: MovieOrder) => order.status === 'PENDING_PAYMENT' && !order.personalQrReview

/** Whether the review of a payment proof has ended, so that it changes only with the order's status. */
export const isPaymentSettled = ({ status, personalQrReview }: MovieOrder) =>
  !personalQrReview && ['PAID', 'ISSUING', 'ISSUED', 'REFUNDING', 'REFUNDED'].includes(status)

/** Whether the order moves on by itself. */
export const isUnderWay = (order: MovieOrder) => ['PAID', 'ISSUING', 'REFUNDING'].includes(order.status)

/** Its time is the cashier's to count: that is told the seconds left, and the phone's clock may be wrong. */
export const canPayMovieOrder = (order: MovieOrder) => awaitsPayment(order) && Boolean(order.payOrderId)

/** The cashier's address; empty for an order that cannot be paid. */
export const moviePayUrl = (order: MovieOrder) =>
  canPayMovieOrder(order) ? withQuery('/pages/pay/index', { id: order.payOrderId, orderType: PayOrderType.FILM }) : ''

export const seatNamesOf = (seats: MovieOrder['seats']) => (seats ?? []).map(seat => seat.name).join('、')
