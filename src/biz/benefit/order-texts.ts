// What the four states of a benefit order are called. A state that the app does not know is "to be confirmed".
import type { BenefitOrder } from '@/tamsel/api/benefit'

type Texts = Record<string, string>
type Order = Partial<BenefitOrder>

export const BENEFIT_PAY_STATUS_TEXT: Texts = { UNPAID: '待付款', PAID: '已付款', CLOSED: '支付已关闭' }

export const BENEFIT_FULFILLMENT_STATUS_TEXT: Texts = {
  NOT_STARTED: '待开始',
  QUEUED: '等待充值',
  PROCESSING: '充值处理中',
  WAITING_USER: '等待提交验证码',
  USER_SUBMITTED: '验证码已提交',
  SUCCEEDED: '权益已开通',
  FAILED: '充值失败',
  REVIEW_REQUIRED: '订单核对中',
  SUSPENDED: '充值已暂停',
  CLOSED: '充值已关闭',
}

export const BENEFIT_REFUND_STATUS_TEXT: Texts = {
  NONE: '无退款',
  REQUESTED: '退款申请已受理',
  PROCESSING: '退款处理中',
  SUCCEEDED: '已退款',
  REJECTED: '退款申请未通过',
  FAILED: '退款异常，待核对',
}

export const BENEFIT_COMPUTE_STATUS_TEXT: Texts = {
  NONE: '未扣除',
  FROZEN: '已冻结，等待完成支付',
  SETTLED: '已支付',
  RELEASED: '已解冻',
  REFUNDED: '已退回',
}

const CLOSE_REASON_TEXT: Texts = { TIMEOUT: '支付超时', USER_CANCEL: '已取消' }

/**
 * An empty status counts as 'NONE' just like a missing one, so `hasRefund` is false for an order
 * that carries no refund data.
 */
export const refundStatusOf = ({ refundStatus }: Order) => refundStatus || 'NONE'
export const hasRefund = (order: Order) => refundStatusOf(order) !== 'NONE'
export const isUnderReview = ({ personalQrReview, payStatus }: Order) => !!personalQrReview && payStatus === 'UNPAID'

export const benefitFulfillmentText = (status = '') => BENEFIT_FULFILLMENT_STATUS_TEXT[status] ?? '充值状态待确认'
/**
 * Only a missing status takes the default and reads as no refund; an empty or unknown one misses
 * the table and reads '售后状态待确认'.
 */
export const benefitRefundText = (status = 'NONE') => BENEFIT_REFUND_STATUS_TEXT[status] ?? '售后状态待确认'
export const benefitComputeStatusText = (status = '') => BENEFIT_COMPUTE_STATUS_TEXT[status] ?? '待查询'

export function benefitPayStatusText(orderOrStatus: Order | BenefitOrder['payStatus']) {
  const order = typeof orderOrStatus === 'string' ? { payStatus: orderOrStatus } : orderOrStatus
  // Must come before the table, which would call the same order '待付款'. A bare status string
  // carries no `personalQrReview`, so it never takes this branch.
  if (isUnderReview(order)) return '已提交，等待审核'
  // Gives false unless closed and undefined for an unlisted reason, and both fall through to the
  // table: CLOSED with 'RISK' reads '支付已关闭', with 'TIMEOUT' '支付超时'.
  const closedAs = order.payStatus === 'CLOSED' && CLOSE_REASON_TEXT[order.closeReason ?? '']
  return closedAs || BENEFIT_PAY_STATUS_TEXT[order.payStatus ?? ''] || '支付状态待确认'
}

/**
 * A refund outranks the other states, and fulfillment counts only once the order is paid. PAID,
 * PROCESSING and REQUESTED together read '退款申请已受理'.
 */
export function benefitOrderStatusText(order: Order) {
  if (hasRefund(order)) return benefitRefundText(order.refundStatus)
  return order.payStatus === 'PAID' ? benefitFulfillmentText(order.fulfillmentStatus) : benefitPayStatusText(order)
}
