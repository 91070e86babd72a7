// A transfer to a personal collection code is tied to its order by a screenshot, which the backend reviews.
import type { PayOrder, PersonalQrAudit, PersonalQrAuditRecord, PersonalQrReviewStatus } from '@/tamsel/api/pay/order'
import { fenToYuan } from '@/tamsel/helper/money'
import { textOf } from '@/tamsel/helper/text'
import { isOn, recordIn, timeOf, type Wrapped, wordOf } from './fields'

/** A review record, or an order or a top-up with review fields. */
export type Reviewed = Wrapped<PersonalQrAuditRecord>

const STATUS_OF_CODE = new Map<number, PersonalQrReviewStatus>([
  [0, 'PENDING_REVIEW'],
  [10, 'PENDING_REVIEW'],
  [20, 'APPROVED'],
  [30, 'REJECTED'],
])
const APPROVED_WORDS = ['APPROVED', 'PAID', 'SUCCESS', 'COMPLETED', 'DONE']
const REJECTED_WORDS = ['REJECTED', 'REFUSED', 'FAILED', 'CLOSED', '30']
const PENDING_WORDS = ['PENDING_REVIEW', 'AUDITING', 'AUTO_REVIEW', 'PROCESSING', 'WAIT_AUDIT', 'WAITING']
const EDITABLE_WORDS = ['PENDING_REVIEW', 'AUTO_REVIEWING', 'PENDING', 'AUTO_REVIEW', 'AUDITING']

const TIMED_OUT = '订单已超时，实付金额已转入余额'
const TIMED_OUT_REASON = /订单已超时.*转入余额/s
const MATCHED = '付款金额与支付宝订单号校验一致'
const CHECKED_BY_HAND = '已人工核对付款凭证'

/** The backend's reasons speak of its own machinery; users read these instead. */
const PERSONAL_QR_AUDIT_REASON_TEXTS = new Map([
  ['截图与已监听支付宝流水自动核验通过', MATCHED],
  ['监听流水与凭证自动核验通过', MATCHED],
  ['定时任务核验通过', MATCHED],
  ['截图 OCR 与已监听支付宝流水核验通过', MATCHED],
  ['截图已保存，等待已监听支付宝流水匹配', '付款凭证已保存，正在校验付款金额与支付宝订单号'],
  ['截图已识别，等待已监听流水匹配', '付款凭证已识别，正在校验付款金额与支付宝订单号'],
  ['截图已识别，等待人工复核订单备注和流水归属', '付款凭证已识别，等待人工复核订单归属'],
  ['收款桥接自动审核通过', MATCHED],
  ['自动审核通过', MATCHED],
  ['人工审核通过', CHECKED_BY_HAND],
])

const STATUS_LABELS = new Map([
  ['BALANCE_REFUNDED', TIMED_OUT],
  ['PENDING_REVIEW', '已提交，等待审核'],
  ['REJECTED', '审核未通过，请核对付款后重新提交'],
  ['NOT_SUBMITTED', '待提交付款审核'],
])

/** What an empty remark field shows in the payer's app, and what is then read off the screenshot. */
const PLACEHOLDER_REMARK = /^(((点击)?添加|请输入|暂?无)(备注)?|去添加)[>》]*$|^[-—]+$/

function refundsOf(reviewed: Reviewed) {
  const { refundType, balanceRefunded, computeRefunded } = recordIn(reviewed)
  const type = wordOf(refundType)
  return {
    balanceRefunded: isOn(balanceRefunded) || type === 'BALANCE' || type === 'BALANCE_COMPUTE',
    computeRefunded: isOn(computeRefunded) || type === 'COMPUTE' || type === 'BALANCE_COMPUTE',
  }
}

export function personalQrRefundNotice(reviewed: Reviewed) {
  const { balanceRefunded, computeRefunded } = refundsOf(reviewed)
  return [computeRefunded && '算力已原路退回', balanceRefunded && '支付宝个人支付金额已退回到余额，可用余额再次下单']
    .filter(Boolean)
    .join('，')
}

function statusOfWord(word: string): PersonalQrReviewStatus {
  if (APPROVED_WORDS.includes(word)) return 'APPROVED'
  if (REJECTED_WORDS.includes(word)) return 'REJECTED'
  if (PENDING_WORDS.includes(word)) return 'PENDING_REVIEW'
  return word || 'NOT_SUBMITTED'
}

/** With `assumePersonal` the record is known to be a review, so that its `status` is a review's code too. */
export function derivePersonalQrStatus(reviewed: Reviewed, { assumePersonal = false } = {}): PersonalQrReviewStatus {
  const record = recordIn(reviewed)
  const refundReason = textOf(record.refundReason ?? record.auditReason)
  if (personalQrRefundNotice(reviewed) || TIMED_OUT_REASON.test(refundReason)) return 'BALANCE_REFUNDED'

  const auditCode = record.rechargeAuditStatus ?? record.auditStatus ?? record.statusCode
  const code = auditCode ?? (assumePersonal ? record.status : undefined) ?? undefined
  if (code !== undefined) return STATUS_OF_CODE.get(Number(code)) ?? statusOfWord(wordOf(code))

  const isPersonal = /^personal[_-]qr$/i.test(String(record.payChannelCode ?? record.channelCode))
  return isPersonal ? statusOfWord(wordOf(record.status)) : 'NOT_SUBMITTED'
}

/** A pay order's own `status` tells of the payment, never of a proof. */
export const payOrderReviewStatus = (payOrder: PayOrder) => derivePersonalQrStatus({ ...payOrder, status: undefined })

function approvalTexts(auditMode: unknown) {
  const mode = wordOf(auditMode)
  if (mode === 'AUTO') return { label: '自动审核通过', reason: MATCHED }
  if (mode === 'MANUAL') return { label: '人工审核通过', reason: CHECKED_BY_HAND }
  return { label: '审核通过', reason: '付款凭证已核验' }
}

export const personalQrStatusLabel = (status: PersonalQrReviewStatus, auditMode?: string | null) =>
  status === 'APPROVED' ? approvalTexts(auditMode).label : (STATUS_LABELS.get(status) ?? '充值状态处理中')

export function personalQrAuditReason(reviewed: Reviewed, status: PersonalQrReviewStatus, auditMode?: string | null) {
  const record = recordIn(reviewed)
  const reason = textOf(record.auditReason ?? record.reason ?? record.remark)
  if (reason) return PERSONAL_QR_AUDIT_REASON_TEXTS.get(reason) ?? reason
  if (status === 'APPROVED') return approvalTexts(auditMode).reason
  return status === 'BALANCE_REFUNDED' ? TIMED_OUT : ''
}

export function stripPlaceholderRemark(value: unknown) {
  const remark = textOf(value)
  return PLACEHOLDER_REMARK.test(remark.replace(/\s/g, '')) ? '' : remark
}

export function isPersonalQrProofEditable(reviewed: Reviewed) {
  const { editable, status } = recordIn(reviewed)
  if (editable === true) return true
  if (typeof status === 'string') return EDITABLE_WORDS.includes(wordOf(status))
  return STATUS_OF_CODE.get(Number(status)) === 'PENDING_REVIEW'
}

export function personalQrProofUrl(reviewed: Reviewed) {
  const { paymentProofUrl, proofUrl, voucherUrl } = recordIn(reviewed)
  return textOf(paymentProofUrl ?? proofUrl ?? voucherUrl)
}

/** Takes its own result too, so that a component need not know which of the two it was given. */
export function normalizePersonalQrAudit(answer?: Reviewed): PersonalQrAudit {
  const record = recordIn(answer)
  const status = derivePersonalQrStatus(answer, { assumePersonal: true })
  const auditMode = wordOf(record.auditMode)
  const paidAmount = Number(record.paidAmount ?? Number.NaN)
  return {
    status,
    auditMode,
    proofUrl: personalQrProofUrl(answer),
    paidAmount,
    paidAmountText: Number.isFinite(paidAmount) && paidAmount > 0 ? fenToYuan(paidAmount) : '',
    paidTime: timeOf(record.paidTime) || '',
    payerAccount: textOf(record.payerAccount),
    transactionNo: textOf(record.transactionNo ?? record.thirdNo),
    merchantOrderNo: textOf(record.merchantOrderNo),
    paymentRemark: stripPlaceholderRemark(record.paymentRemark ?? record.ocrPaymentRemark),
    reason: personalQrAuditReason(answer, status, auditMode),
    refundNotice: personalQrRefundNotice(answer),
    ...refundsOf(answer),
    editable: isPersonalQrProofEditable(answer),
  }
}
