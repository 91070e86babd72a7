// The payments of seeded orders. They were made with outside money, so replaying one moves no balance.
import { markPaid, REVIEW_STATUS, type StoredPayOrder } from './ledger'

function choose(payOrder: StoredPayOrder, channelCode: 'alipay_app' | 'personal_qr') {
  const taken = { balance: 0, beans: 0, compute: '0' }
  payOrder.payment = { channelCode, channelPrice: payOrder.price, computeDeductPrice: 0, taken }
}

export function payOutside(payOrder: StoredPayOrder, paidTime: number) {
  choose(payOrder, 'alipay_app')
  markPaid(payOrder, paidTime)
}

/** Leaves the proof under review. */
export function sendSeededProof(payOrder: StoredPayOrder, paymentProofUrl: string, paidTime: number) {
  choose(payOrder, 'personal_qr')
  const review = { auditStatus: REVIEW_STATUS.PENDING, auditReason: '' }
  payOrder.proof = { ...review, paymentProofUrl, paidAmount: payOrder.price, paidTime }
}
