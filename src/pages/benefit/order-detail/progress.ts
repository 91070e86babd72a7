// What an order's page says of where the order stands.
import { hasRefund, isUnderReview } from '@/biz/benefit/order-texts'
import type { StateTone } from '@/components/status-chip.vue'
import type { BenefitOrder, BenefitOrderEvent } from '@/tamsel/api/benefit'

type Order = Partial<BenefitOrder>

export const BENEFIT_REFUND_REASONS = ['充值未到账', '验证码无法完成', '不想购买了']

export const BENEFIT_REFUND_NOTICE_TEXT: Record<string, string> = {
  REQUESTED: '申请已提交，可在此查看处理进度。',
  PROCESSING: '退款处理中，请留意原支付账户及算力账户。',
  SUCCEEDED: '退款已完成，请查看账户明细。',
  REJECTED: '退款申请未通过，请查看订单进度中的处理说明。',
  FAILED: '退款暂未完成，请关注后续处理结果。',
}

const BENEFIT_EVENT_TITLE_TEXT: Record<string, string> = {
  '算力支付成功，等待办理': '算力支付成功，等待充值',
  用户已准备配合办理: '已确认可以接收验证码',
}

const CLOSINGS: Record<string, string> = {
  TIMEOUT: '未在规定时间内完成支付，订单已自动关闭',
  USER_CANCEL: '订单已取消',
}

export const eventTitle = ({ displayTitle, title = '' }: BenefitOrderEvent) =>
  displayTitle || BENEFIT_EVENT_TITLE_TEXT[title] || title

export function benefitProgressText(order: Order) {
  const { progressMessage, payStatus, closeReason, computeStatus, providerMessage, fulfillmentStatus } = order
  if (progressMessage) return progressMessage
  if (isUnderReview(order)) return '付款凭证已提交，正在等待审核，审核通过后将自动完成订单。'
  if (payStatus === 'CLOSED') {
    const released = computeStatus === 'RELEASED' ? '，冻结的算力已退回可用余额' : ''
    return `${CLOSINGS[closeReason ?? ''] ?? '订单已关闭'}${released}。`
  }
  if (hasRefund(order)) return '退款申请与实际到账分开显示，请关注售后状态。'
  if (providerMessage) return providerMessage
  if (payStatus === 'UNPAID') return '请完成支付，支付成功后可在此查看充值进度。'
  return fulfillmentStatus === 'SUCCEEDED'
    ? '权益已开通，可前往对应账号查看。'
    : '充值进度将在这里更新，请关注订单状态。'
}

const REFUND_TONES: Record<string, StateTone> = { SUCCEEDED: 'grey', REJECTED: 'red', FAILED: 'red' }

const FULFILLMENT_TONES: Record<string, StateTone> = {
  WAITING_USER: 'amber',
  REVIEW_REQUIRED: 'amber',
  SUSPENDED: 'amber',
  SUCCEEDED: 'green',
  FAILED: 'red',
  CLOSED: 'grey',
}

export function statusTone(order: Order): StateTone {
  if (hasRefund(order)) return REFUND_TONES[order.refundStatus ?? ''] ?? 'amber'
  if (order.payStatus === 'CLOSED') return 'grey'
  if (order.payStatus === 'UNPAID') return 'amber'
  return FULFILLMENT_TONES[order.fulfillmentStatus ?? ''] ?? 'blue'
}

export const mayBuyAgain = ({ productId, payStatus, fulfillmentStatus }: Order) =>
  !!productId && (payStatus === 'CLOSED' || fulfillmentStatus === 'SUCCEEDED')
