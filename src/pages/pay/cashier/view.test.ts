import { expect, test } from 'vitest'
import { bannerText, type CashierPayStatus, LATE_PROOF_TEXT, mainButton, type ProofState, statusLine } from './view'

const EMPTY: ProofState = {
  status: 'NOT_SUBMITTED',
  auditMode: '',
  isSubmitted: false,
  isSubmitting: false,
  hasPicture: false,
  hasCode: true,
}
const READY = { ...EMPTY, hasPicture: true }
const reviewed = (status: string) => ({ ...EMPTY, status, auditMode: 'AUTO', isSubmitted: true })

const OVER = '订单已过期，请重新发起'
const CREDITED = '订单已超时，实付金额已转入余额'

// A label in brackets cannot be pressed; the status line repeats the banner unless it is given.
test.each<[CashierPayStatus, ProofState | undefined, button: string, banner: string, line?: string]>([
  ['checking', undefined, '(检测支付环境中)', ''],
  ['notFound', undefined, '(未查询到支付单)', '未查询到支付单，请返回重新发起'],
  ['payable', undefined, '立即支付', ''],
  ['payable', EMPTY, '(我已付款，提交审核)', ''],
  ['payable', READY, '我已付款，提交审核', ''],
  ['payable', { ...READY, hasCode: false }, '(我已付款，提交审核)', ''],
  ['payable', reviewed('PENDING_REVIEW'), '(已提交，等待审核)', ''],
  ['paid', undefined, '(立即支付)', '', '该订单已支付'],
  ['paid', reviewed('APPROVED'), '(自动审核通过)', '', '该订单已支付'],
  ['expired', undefined, '(订单已过期)', OVER],
  ['expired', EMPTY, '(提交付款凭证)', LATE_PROOF_TEXT],
  ['expired', { ...READY, hasCode: false }, '提交付款凭证', LATE_PROOF_TEXT],
  ['expired', { ...READY, isSubmitting: true }, '(提交中…)', LATE_PROOF_TEXT],
  ['expired', reviewed('PENDING_REVIEW'), '(订单已过期)', LATE_PROOF_TEXT, '已提交，等待审核'],
  ['expired', reviewed('BALANCE_REFUNDED'), '(已转入余额)', CREDITED],
])('%s with the proof %j offers %s', (...[payStatus, proof, button, banner, line = banner]) => {
  const { label, enabled } = mainButton(payStatus, { canPay: true, proof })
  expect(enabled ? label : `(${label})`).toBe(button)
  expect([bannerText(payStatus, proof), statusLine(payStatus, proof)]).toEqual([banner, line])
})
