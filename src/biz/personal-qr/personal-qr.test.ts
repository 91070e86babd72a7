import { expect, test } from 'vitest'
import type { PersonalQrAuditRecord, PersonalQrConfigRecord } from '@/tamsel/api/pay/order'
import { allowsPersonalQr, normalizePersonalQrConfig, type PersonalQrConfig } from './config'
import {
  derivePersonalQrStatus,
  isPersonalQrProofEditable,
  normalizePersonalQrAudit,
  payOrderReviewStatus,
  personalQrStatusLabel,
  stripPlaceholderRemark,
} from './review'

test.each<[PersonalQrAuditRecord, string, string]>([
  [{ rechargeAuditStatus: 10, auditStatus: 20 }, 'PENDING_REVIEW', 'PENDING_REVIEW'],
  [{ auditStatus: '30' }, 'REJECTED', 'REJECTED'],
  [{ auditStatus: '' }, 'PENDING_REVIEW', 'PENDING_REVIEW'],
  [{ statusCode: ' paid ' }, 'APPROVED', 'APPROVED'],
  [{ auditStatus: 20, balanceRefunded: '1' }, 'BALANCE_REFUNDED', 'BALANCE_REFUNDED'],
  [{ refundType: ' compute' }, 'BALANCE_REFUNDED', 'BALANCE_REFUNDED'],
  [{ auditReason: '订单已超时，款项已转入余额' }, 'BALANCE_REFUNDED', 'BALANCE_REFUNDED'],
  [{ status: 10 }, 'NOT_SUBMITTED', 'PENDING_REVIEW'],
  [{ status: 'auto_reviewing' }, 'NOT_SUBMITTED', 'AUTO_REVIEWING'],
  [{ status: 'waiting', payChannelCode: 'Personal-QR' }, 'PENDING_REVIEW', 'PENDING_REVIEW'],
  [{ status: null, auditStatus: null }, 'NOT_SUBMITTED', 'NOT_SUBMITTED'],
])('%j is %s as an order and %s as a review', (record, asOrder, asReview) => {
  expect(derivePersonalQrStatus(record)).toBe(asOrder)
  expect(derivePersonalQrStatus({ code: 0, msg: '', data: record }, { assumePersonal: true })).toBe(asReview)
})

test.each([0, 10, 30])('a pay order at %i has no proof just because its channel is the personal code', status => {
  const payOrder = { id: 1, no: 'P1', price: 100, status, channelCode: 'personal_qr' }
  expect(payOrderReviewStatus(payOrder)).toBe('NOT_SUBMITTED')
  expect(payOrderReviewStatus({ ...payOrder, auditStatus: 10 })).toBe('PENDING_REVIEW')
})

test.each<[PersonalQrAuditRecord, string, string]>([
  [
    { status: 20, auditMode: ' auto ', auditReason: '定时任务核验通过' },
    '自动审核通过',
    '付款金额与支付宝订单号校验一致',
  ],
  [{ status: 20, auditMode: 'MANUAL' }, '人工审核通过', '已人工核对付款凭证'],
  [{ status: 20 }, '审核通过', '付款凭证已核验'],
  [{ status: 30, remark: 'constructor' }, '审核未通过，请核对付款后重新提交', 'constructor'],
  [{ status: 'AUTO_REVIEWING' }, '充值状态处理中', ''],
  [{ computeRefunded: 1 }, '订单已超时，实付金额已转入余额', '订单已超时，实付金额已转入余额'],
])('%j reads %s', (record, label, reason) => {
  const audit = normalizePersonalQrAudit(record)
  expect([personalQrStatusLabel(audit.status, audit.auditMode), audit.reason]).toEqual([label, reason])
})

test('a review is read by any of its names, and reading it again changes nothing', () => {
  const audit = normalizePersonalQrAudit({
    auditStatus: 20,
    refundType: 'BALANCE_COMPUTE',
    voucherUrl: ' https://img.test/a.png ',
    paidAmount: '1',
    thirdNo: '2026',
    ocrPaymentRemark: '请输入备注 》',
  })
  expect(audit).toMatchObject({
    refundNotice: '算力已原路退回，支付宝个人支付金额已退回到余额，可用余额再次下单',
    proofUrl: 'https://img.test/a.png',
    paidAmountText: '0.01',
    transactionNo: '2026',
    paymentRemark: '',
  })
  expect(normalizePersonalQrAudit(audit)).toEqual(audit)
})

test.each([false as const, undefined, { code: 0, msg: '', data: null }])('%j is no review', answer =>
  expect(normalizePersonalQrAudit(answer)).toMatchObject({
    status: 'NOT_SUBMITTED',
    paidAmountText: '',
    editable: false,
  }),
)

test.each<[PersonalQrAuditRecord, boolean]>([
  [{ status: 20 }, false],
  [{ status: 20, editable: true }, true],
  [{ status: 10, editable: false }, true],
  [{ status: null }, true],
  [{ status: '10' }, false],
  [{ status: ' auto_reviewing' }, true],
])('the proof of %j may be replaced: %s', (record, may) => expect(isPersonalQrProofEditable(record)).toBe(may))

test.each([
  ['点击添加备注>>', ''],
  ['- — -', ''],
  ['暂无', ''],
  [' 无糖可乐 ', '无糖可乐'],
])('the remark %j is kept as %j', (remark, kept) => expect(stripPlaceholderRemark(remark)).toBe(kept))

test.each<[PersonalQrConfigRecord, Partial<PersonalQrConfig>]>([
  [{ qrCode: ' a.png ' }, { enabled: true, qrCodeUrl: 'a.png', title: '个人收款码', payAmount: 0 }],
  [
    { qrCodeUrl: '', qrCode: 'a.png' },
    { enabled: false, qrCodeUrl: '' },
  ],
  [
    { enabled: '1', 收款人: '塔拉', amount: '501' },
    { enabled: true, accountName: '塔拉', payAmount: 501 },
  ],
])('the collection %j is read as %j', (record, config) =>
  expect(normalizePersonalQrConfig(record)).toMatchObject(config),
)

test('benefits and coupon packages are never paid to the personal code', () => {
  expect([11, '15', 'benefit', 'coupon-package', ' '].filter(allowsPersonalQr)).toEqual([11, '15'])
})
