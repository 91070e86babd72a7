/*
 * Handles payment by a transfer to a personal QR code, which a proof from the payer and a decision
 * on it complete. `submitProof` stores the proof as pending, and the controls built by `review`
 * approve or reject it. Approval marks a waiting order paid, but sends the money for a closed one
 * to the member's balance. The wallet routes do the same work for a top-up found by its recharge
 * id.
 */
import type { PersonalQrAuditRecord, PersonalQrConfigRecord } from '@/tamsel/api/pay/order'
import type { Id } from '@/tamsel/request'
import paymentSeeds from '../../data/payment-channels.json' with { type: 'json' }
import { credit } from '../assets/book'
import { type Call, defineArea, refuse } from '../core/area'
import type { World } from '../core/world'
import { offers } from './channel'
import {
  businessOf,
  markPaid,
  ORDER_TYPE,
  ownPayOrder,
  PAY_STATUS,
  type Proof,
  payOrderNamed,
  payOrdersOf,
  REVIEW_STATUS,
  refuseUnknownPayOrder,
  type StoredPayOrder,
  serialNumber,
} from './ledger'
import { beginPayment } from './payment'

const collection = ({ app }: StoredPayOrder): PersonalQrConfigRecord =>
  offers(app, 'personal_qr') ? paymentSeeds.personalQr : { enabled: false }

/**
 * Undefined when the latest attempt used another channel, even if a proof exists.
 */
const transferOf = ({ payment }: StoredPayOrder) => (payment?.channelCode === 'personal_qr' ? payment : undefined)

export const isUnderReview = ({ proof }: StoredPayOrder) => proof?.auditStatus === REVIEW_STATUS.PENDING

/**
 * Null until a proof is sent. The mobile number keeps its first three digits and has the next four
 * masked.
 */
function auditAnswer(payOrder: StoredPayOrder): PersonalQrAuditRecord | null {
  const { id, no, proof } = payOrder
  if (!proof) return null
  return {
    ...proof,
    status: proof.auditStatus,
    editable: proof.auditStatus !== REVIEW_STATUS.APPROVED,
    payerAccount: payOrder.member.user.mobile.replace(/(?<=^\d{3})\d{4}/, '****'),
    transactionNo: serialNumber('', proof.paidTime, id),
    merchantOrderNo: no,
    paymentRemark: String(id),
  }
}

/** A closed order still takes a proof: the money has been sent, and goes to the wallet once that is approved. */
function submitProof(world: World, payOrder: StoredPayOrder, paymentProofUrl: string) {
  if (!paymentProofUrl) refuse(400, '请上传付款凭证')
  // Tests `successTime` rather than the status, which stops paid and refunded orders but lets a
  // closed one through.
  if (payOrder.successTime) refuse(1007002002, '订单已支付，请刷新页面')
  if (payOrder.proof?.auditStatus === REVIEW_STATUS.APPROVED) refuse(1007002005, '付款凭证已审核，不能修改')
  // Switches a waiting order to this channel without deductions, which also releases what another
  // attempt held. A closed order is left alone, as nothing may be frozen for it.
  if (payOrder.status === PAY_STATUS.WAITING && !transferOf(payOrder))
    beginPayment(world, payOrder, { channelCode: 'personal_qr' })
  // Replaces the whole proof, so the earlier decision and its mode are gone. The amount is read
  // after the switch above: a price of 5000 with 500 covered by compute gives 4500.
  payOrder.proof = {
    paymentProofUrl,
    auditStatus: REVIEW_STATUS.PENDING,
    auditReason: '截图已识别，等待已监听流水匹配',
    paidAmount: transferOf(payOrder)?.channelPrice ?? payOrder.price,
    paidTime: world.now(),
  }
  return auditAnswer(payOrder)
}

function approve(world: World, payOrder: StoredPayOrder, proof: Proof) {
  proof.auditStatus = REVIEW_STATUS.APPROVED
  // The status at approval counts, not at sending: a proof sent in time but approved after closing
  // goes to the balance.
  if (payOrder.status === PAY_STATUS.WAITING) {
    proof.auditReason = proof.auditMode === 'AUTO' ? '自动审核通过' : '人工审核通过'
    return markPaid(payOrder, world.now())
  }
  // Credits the transferred amount alone, because closing has already released the deductions. The
  // order stays closed.
  credit(world, payOrder.member, { balance: proof.paidAmount }, businessOf(payOrder, 'LATE_PAYMENT'))
  proof.auditReason = '订单已超时，实付金额已转入余额'
  proof.balanceRefunded = true
  // Records that compute was part of the payment; it moves none.
  proof.computeRefunded = Boolean(payOrder.payment?.computeDeductPrice)
}

/**
 * Leaves the order and its hold untouched, so a new proof can follow while the order waits.
 */
function reject(_world: World, _payOrder: StoredPayOrder, proof: Proof) {
  proof.auditStatus = REVIEW_STATUS.REJECTED
  proof.auditReason = '未查到与截图一致的收款记录'
}

/** A control that decides the proof of the pay order named, else the newest one under review. */
const review =
  (decide: typeof approve) =>
  (world: World, { payOrderId, auditMode = 'MANUAL' }: Pick<Proof, 'auditMode'> & { payOrderId?: Id }) => {
    const payOrder = payOrderNamed(world, payOrderId, isUnderReview)
    // A named order may have no proof or a decided one. Skipping it here keeps a repeated approval
    // from crediting the money twice.
    if (payOrder.proof && isUnderReview(payOrder)) {
      // Set before the decision because `approve` words its reason by the mode.
      payOrder.proof.auditMode = auditMode
      decide(world, payOrder, payOrder.proof)
    }
    return auditAnswer(payOrder)
  }

/**
 * The type is compared too, since an order of another type could carry the same merchant id. Ids
 * are compared as text because they may arrive as numbers or strings.
 */
const payOrderOfTopUp = ({ world, member }: Call, rechargeId: unknown) =>
  payOrdersOf(world, member).find(
    ({ orderType, merchantOrderId }) =>
      orderType === ORDER_TYPE.WALLET_RECHARGE && String(merchantOrderId) === String(rechargeId),
  ) ?? refuseUnknownPayOrder()

export default defineArea({
  operations: {
    'GET /pay/order/personal-qr/config': call => collection(ownPayOrder(call, call.query.payOrderId)),

    'GET /pay/order/personal-qr/audit': call => auditAnswer(ownPayOrder(call, call.query.payOrderId)),

    'POST /pay/order/personal-qr/submit-proof': (call: Call<{ payOrderId: Id; paymentProofUrl: string }>) =>
      submitProof(call.world, ownPayOrder(call, call.body.payOrderId), call.body.paymentProofUrl),

    'GET /pay/wallet/recharge/personal-qr/config': call => collection(payOrderOfTopUp(call, call.query.rechargeId)),

    'POST /pay/wallet/recharge/personal-qr/submit-proof': (call: Call<{ rechargeId: Id; paymentProofUrl: string }>) =>
      submitProof(call.world, payOrderOfTopUp(call, call.body.rechargeId), call.body.paymentProofUrl),
  },

  controls: { approveProof: review(approve), refuseProof: review(reject) },
})
