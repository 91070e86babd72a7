// What the cashier says in each of its states.
import { personalQrStatusLabel } from '@/biz/personal-qr/review'
import type { PersonalQrReviewStatus } from '@/tamsel/api/pay/order'
import { Refusal } from '@/tamsel/request'

/** "expired" also stands for an order that the backend has closed; "unread" is no word on the order at all. */
export type CashierPayStatus = 'checking' | 'payable' | 'paid' | 'expired' | 'notFound' | 'unread'

export const statusAfterFailure = (error: unknown) => (error instanceof Refusal ? 'notFound' : 'unread')

export const LATE_PROOF_TEXT = '订单已超时，可补交真实付款凭证，实付金额将转入余额'
export const NO_CODE_TEXT = '收款码暂未配置，请选择其他支付方式'

/** Present while the page asks for a payment screenshot, or waits for its review. */
export interface ProofState {
  status: PersonalQrReviewStatus
  auditMode: string
  isSubmitted: boolean
  isSubmitting: boolean
  hasPicture: boolean
  hasCode: boolean
}

export interface MainButton {
  label: string
  enabled: boolean
}

const reviewLabel = ({ status, auditMode }: ProofState) => personalQrStatusLabel(status, auditMode)

/** Nothing while the order can be paid, or has been. */
export function bannerText(payStatus: CashierPayStatus, proof?: ProofState) {
  if (payStatus === 'notFound') return '未查询到支付单，请返回重新发起'
  if (payStatus === 'unread') return '支付单加载失败，请检查网络后重试'
  if (payStatus !== 'expired') return ''
  if (!proof) return '订单已过期，请重新发起'
  return proof.status === 'BALANCE_REFUNDED' ? reviewLabel(proof) : LATE_PROOF_TEXT
}

/** The line under a pay order's amount; a payable order has its countdown there instead. */
export function statusLine(payStatus: CashierPayStatus, proof?: ProofState) {
  if (payStatus === 'paid') return '该订单已支付'
  return payStatus === 'expired' && proof?.isSubmitted ? reviewLabel(proof) : bannerText(payStatus, proof)
}

const off = (label: string): MainButton => ({ label, enabled: false })

function expiredButton(proof?: ProofState): MainButton {
  if (!proof || proof.isSubmitted) return off(proof?.status === 'BALANCE_REFUNDED' ? '已转入余额' : '订单已过期')
  return proof.isSubmitting ? off('提交中…') : { label: '提交付款凭证', enabled: proof.hasPicture }
}

export function mainButton(
  payStatus: CashierPayStatus,
  { canPay, isBeanOnly, proof }: { canPay: boolean; isBeanOnly?: boolean; proof?: ProofState },
): MainButton {
  if (payStatus === 'checking') return off('检测支付环境中')
  if (payStatus === 'notFound') return off('未查询到支付单')
  if (payStatus === 'unread') return off('支付单加载失败')
  if (payStatus === 'expired') return expiredButton(proof)

  const enabled = canPay && payStatus === 'payable'
  if (!proof) return { label: isBeanOnly ? 'Plimbit支付' : '立即支付', enabled }
  if (proof.isSubmitted) return off(reviewLabel(proof))
  return { label: '我已付款，提交审核', enabled: enabled && proof.hasCode && proof.hasPicture && !proof.isSubmitting }
}
