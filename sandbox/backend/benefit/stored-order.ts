// A benefit order as the stand-in keeps it, and as it answers it.
import type {
  BenefitChallenge,
  BenefitComputeStatus,
  BenefitOrder,
  BenefitOrderAction,
  BenefitOrderEvent,
  BenefitRefundStatus,
} from '@/tamsel/api/benefit'
import type { EnabledChannel } from '@/tamsel/api/pay/channel'
import type { Business } from '../assets/book'
import type { Member } from '../core/accounts'
import { REVIEW_STATUS, type StoredPayOrder, serialNumber } from '../pay/ledger'
import type { HeldCoupon } from '../promotion/coupon'

export interface PaymentOption {
  id: number
  paymentMode: string
  cashPrice: number
  /**
   * A string, so it goes through `Number` before it is tested: "0" on its own would count as true.
   */
  computeAmount: string
  channelCodes: EnabledChannel[]
}

export type Purchase = Pick<
  BenefitOrder,
  'productId' | 'productName' | 'skuName' | 'formValues' | 'verificationRequired' | 'providerEnabled'
>

type Progress = Pick<
  BenefitOrder,
  | 'payStatus'
  | 'closeReason'
  | 'fulfillmentStatus'
  | 'userReady'
  | 'providerState'
  | 'providerMessage'
  | 'providerMember'
  | 'providerExpiry'
>

export interface StoredBenefitOrder extends Purchase, Progress {
  id: number
  member: Member
  version: number
  createTime: number
  option: PaymentOption
  /**
   * `closeOrder` and `placeBenefitOrder` write the coupon's status through this reference.
   */
  coupon?: HeldCoupon
  couponPrice: number
  computeStatus: BenefitComputeStatus
  refundStatus: BenefitRefundStatus
  /**
   * Present from the sending of a code until `finish` or a completed refund clears it. Wrong codes
   * replace it with a copy that has one attempt fewer.
   */
  challenge?: BenefitChallenge & { expiresAt: number; resendAvailableAt: number; attemptsRemaining: number }
  events: BenefitOrderEvent[]
  payOrder?: StoredPayOrder
  /** The requests that have been carried out; the same one again is answered as the first was. */
  accepted: string[]
}

/** Every change raises the version. With a title it also shows in the order's progress, the newest first. */
export function change(order: StoredBenefitOrder, changes: Partial<StoredBenefitOrder>, event?: [string, number]) {
  // The id is worked out before the event is added: with one event there, the new one gets id 2
  // and stands at index 0. Ids thus rise with time while the list runs the other way.
  if (event) order.events.unshift({ id: order.events.length + 1, title: event[0], createTime: event[1] })
  // Writes to the order itself and returns it, so references held by timers see the change. The
  // version comes last and cannot be overridden by `changes`; empty changes still raise it.
  return Object.assign(order, changes, { version: order.version + 1 })
}

export const computeOf = ({ option }: StoredBenefitOrder) => ({ compute: option.computeAmount })

export const businessOf = ({ id, createTime, productName }: StoredBenefitOrder): Business => ({
  bizType: 'BENEFIT_PAYMENT',
  name: '权益兑换',
  bizId: serialNumber('B', createTime, id),
  remark: productName,
  category: 'DEDUCTION',
})

/**
 * Keeps the `bizId` of the payment, so both bookings carry the same serial number. The later keys
 * replace the type and name taken from `businessOf`.
 */
export const returnOf = (order: StoredBenefitOrder, time: number): Business => ({
  ...businessOf(order),
  bizType: 'BENEFIT_RETURN',
  name: '权益订单退回',
  time,
})

/**
 * Stays true after SUCCEEDED, so a refunded order allows no further action. REJECTED counts like
 * NONE and opens the order up again.
 */
export const isBeingRefunded = ({ refundStatus }: StoredBenefitOrder) => !['NONE', 'REJECTED'].includes(refundStatus)

/**
 * False when there is no pay order or no proof for it.
 */
const isUnderReview = ({ payOrder }: StoredBenefitOrder) => payOrder?.proof?.auditStatus === REVIEW_STATUS.PENDING

export function allowedActions(order: StoredBenefitOrder): BenefitOrderAction[] {
  const { payStatus, option, payOrder, fulfillmentStatus, challenge } = order
  if (payStatus === 'CLOSED' || isBeingRefunded(order) || isUnderReview(order)) return []
  // A price without cash gives PAY_COMPUTE. With cash it is PAY once a pay order exists, and
  // RESUME_PAYMENT while there is none, which then opens one through `awaitCash`.
  if (payStatus === 'UNPAID') return ['CANCEL', !option.cashPrice ? 'PAY_COMPUTE' : payOrder ? 'PAY' : 'RESUME_PAYMENT']
  if (fulfillmentStatus !== 'WAITING_USER') return ['APPLY_REFUND']
  // The code actions need a challenge, and its presence also withdraws READY, so further codes go
  // through the resend request with its waiting time.
  if (challenge) return ['APPLY_REFUND', 'SUBMIT_CODE', 'REQUEST_RESEND']
  // Reached with no challenge. READY stays on offer until `userReady` is set, which a failed
  // sending does not do.
  return order.userReady ? ['APPLY_REFUND'] : ['APPLY_REFUND', 'READY']
}

export function benefitOrderAnswer(order: StoredBenefitOrder): BenefitOrder {
  // Takes out what the app is not to get as it is stored. The member, the coupon and the accepted
  // request ids go no further; the option and the pay order return below as single fields, with
  // `cashPrice` after the coupon and `baseCashPrice` before it.
  const { member, option, coupon, accepted, payOrder, ...fields } = order
  return {
    ...fields,
    orderNo: serialNumber('B', order.createTime, order.id),
    payOrderId: payOrder?.id,
    personalQrReview: isUnderReview(order),
    paymentMode: option.paymentMode,
    baseCashPrice: option.cashPrice,
    cashPrice: option.cashPrice - order.couponPrice,
    computeAmount: option.computeAmount,
    allowedActions: allowedActions(order),
  }
}
