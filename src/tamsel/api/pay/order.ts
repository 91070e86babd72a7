import { NO_LOADING, SILENT } from '@/tamsel/api/options'
import type { PayChannelCode, PlimbitSettings } from '@/tamsel/api/pay/channel'
import { fieldsOf } from '@/tamsel/helper/record'
import { type Id, type RequestCustom, request } from '@/tamsel/request'

/** Mind 1 and 2: top-up products and their order list count them the other way round. */
export const PayOrderType = Object.freeze({
  PHONE_RECHARGE: 1,
  ELECTRIC_RECHARGE: 2,
  FILM: 3,
  MEMBER_RECHARGE: 4,
  DELIVERY: 5,
  PRESALE: 6,
  MALL: 11,
  GIFT: 12,
  COUPON_PACKAGE: 14,
  RIGHTS_PRODUCT: 15,
  THIRD_RIGHTS: 16,
  WALLET_RECHARGE: 20,
  DELIVERY_DIFF: 55,
})

/** A code, as number or text, or one of the cashier's words such as "goods" or "benefit". */
export type PayOrderType = number | string

export const PayOrderStatus = Object.freeze({ WAITING: 0, PAID: 10, REFUNDED: 20, CLOSED: 30 })

/** The codes with which `submitOrder` refuses a pay order that is paid already. */
export const ALREADY_PAID_CODES: readonly number[] = [1007002002, 1007003002]

export const isAlreadyPaidCode = (code: unknown) => ALREADY_PAID_CODES.map(String).includes(String(code))

/** The query of "/pages/pay/index". */
export type CashierQuery = {
  /** The pay order; absent for a benefit checkout and for a benefit order paid in compute. */
  id?: Id
  orderType?: PayOrderType
  /** "2" without an `orderType` means a film order. */
  pageType?: string
  pointOrder?: boolean | number | string
  rechargeOrderId?: Id
  checkoutId?: Id
  benefitOrderId?: Id
  rightsOrderId?: Id
  expressOrderId?: Id
}

/** On when true, 1 or "1". */
export type LooseFlag = boolean | number | string | null

/** What pay orders, top-ups and review records tell of a personal-QR review. */
export interface PersonalQrReviewFields {
  rechargeAuditStatus?: number | string | null
  auditStatus?: number | string | null
  statusCode?: number | string | null
  auditMode?: string | null
  auditReason?: string | null
  channelCode?: string | null
  payChannelCode?: string | null
  refundType?: string | null
  refundReason?: string | null
  balanceRefunded?: LooseFlag
  computeRefunded?: LooseFlag
}

/** A review as the backend answers it: most facts go by several names. */
export interface PersonalQrAuditRecord extends PersonalQrReviewFields {
  status?: number | string | null
  paymentProofUrl?: string | null
  proofUrl?: string | null
  voucherUrl?: string | null
  paidAmount?: number | string | null
  paidTime?: number | string | null
  payerAccount?: string | null
  transactionNo?: string | null
  thirdNo?: string | null
  merchantOrderNo?: string | null
  paymentRemark?: string | null
  ocrPaymentRemark?: string | null
  reason?: string | null
  remark?: string | null
  editable?: boolean | null
}

/** The known words; any other word of the backend passes through and reads as "still processing". */
export type PersonalQrReviewStatus =
  'NOT_SUBMITTED' | 'PENDING_REVIEW' | 'APPROVED' | 'REJECTED' | 'BALANCE_REFUNDED' | (string & {})

/** A review as the pages show it. */
export interface PersonalQrAudit {
  status: PersonalQrReviewStatus
  /** "AUTO", "MANUAL" or empty. */
  auditMode: string
  proofUrl: string
  /** Fen; not a number when the review has none. */
  paidAmount: number
  paidAmountText: string
  paidTime: number | string
  payerAccount: string
  transactionNo: string
  merchantOrderNo: string
  paymentRemark: string
  reason: string
  refundNotice: string
  balanceRefunded: boolean
  computeRefunded: boolean
  editable: boolean
}

/** The collection code as the backend answers it: most facts go by several names. */
export interface PersonalQrConfigRecord {
  enabled?: LooseFlag
  title?: string | null
  qrCodeUrl?: string | null
  qrCode?: string | null
  payQrCodeUrl?: string | null
  accountName?: string | null
  收款人?: string | null
  accountTip?: string | null
  paymentHint?: string | null
  remark?: string | null
  autoReviewEnabled?: LooseFlag
  autoAuditEnabled?: LooseFlag
  paymentRemark?: string | null
  remarkCode?: string | null
  payAmount?: number | string | null
  amount?: number | string | null
  payAmountExpireTime?: number | string | null
}

export interface PayOrder extends PlimbitSettings, PersonalQrReviewFields {
  id: Id
  no: string
  status: number
  price: number
  /** The part of `price` that the channel takes. */
  channelPrice?: number | null
  appId?: Id | null
  /** The business order behind this pay order. */
  merchantOrderId?: Id | null
  channelOrderType?: PayOrderType | null
  orderType?: PayOrderType | null
  subject?: string
  body?: string
  successTime?: number | string | null
  /** A date text, or a time stamp in seconds (10 digits or fewer) or milliseconds. */
  expireTime?: number | string | null
  /** Seconds left to pay. */
  cancelTime?: number | null
  computeDeductPrice?: number | null
  /** The compute spent, a decimal. */
  computeAmount?: number | string | null
  computeComboMaxRate?: number | null
  computeComboMaxDeductPrice?: number | null
  computeComboMinDeductPrice?: number | null
}

/** What the cashier hands to the pay launcher beside the channel. */
export interface PayParams {
  usePlimbit?: boolean
  plimbitDeductPrice?: number
  useCompute?: boolean
  computeDeductPrice?: number
  merchantOrderId?: Id
  rechargeOrderId?: Id
  channelExtras?: Record<string, string>
}

export interface PaySubmitRequest extends PayParams {
  id: Id
  appId?: Id
  channelCode: PayChannelCode
}

export interface PaySubmitResult {
  status: number
  /** What the channel needs: an SDK order string, the address of a pay page or an app link. */
  displayContent?: string | null
  displayQrCode?: string | null
  channelPrice?: number | null
}

export interface ClientPayLogEvent {
  payOrderId: Id
  event: 'invoke' | 'success' | 'fail'
  errCode?: number | string
  errMsg?: string
  signType?: string
  /** Which members the pay data had; never their values. */
  fields?: Record<'timeStamp' | 'nonceStr' | 'packageValue' | 'paySign', boolean>
}

export interface PayOrderQuery {
  id?: Id
  no?: Id
  /** Has the backend ask the channel before it answers. */
  sync?: boolean
}

type PayOrderLookup = [idOrQuery?: Id | PayOrderQuery | null, sync?: boolean, no?: Id]

const isGiven = (value?: Id | null): value is Id => (value ?? '') !== ''

export function payOrderQuery(...[idOrQuery, sync, no]: PayOrderLookup): PayOrderQuery {
  const query: PayOrderQuery = typeof idOrQuery === 'object' ? { ...idOrQuery } : {}
  if (typeof idOrQuery !== 'object' && isGiven(idOrQuery)) query.id = idOrQuery
  if (sync !== undefined) query.sync = sync
  if (isGiven(no)) query.no = no
  return query
}

/** A record without a price would be offered for payment as "￥0.00". */
const WITH_PRICE = { ...NO_LOADING, expects: (data: unknown) => (fieldsOf(data).price ?? null) !== null }

const readPayOrder = (url: string, lookup: PayOrderLookup) =>
  request<PayOrder | null>({ url, method: 'GET', params: payOrderQuery(...lookup), custom: WITH_PRICE })

export const getOrder = (...lookup: PayOrderLookup) => readPayOrder('/pay/order/get', lookup)

/** For a poll, whose failures would otherwise cover the page with one toast after another. */
export const pollOrder = (id: Id, sync?: boolean) =>
  request<PayOrder | null>({ url: '/pay/order/get', method: 'GET', params: { id, sync }, custom: SILENT })

/** A refunded order has been paid too. Any state that is not known to be paid is not. */
export const wasPaid = (order: Pick<PayOrder, 'status'> | null | undefined) =>
  order?.status === PayOrderStatus.PAID || order?.status === PayOrderStatus.REFUNDED

/**
 * The same question, put to the second pay service.
 * @public
 */
export const getOrderV2 = (...lookup: PayOrderLookup) => readPayOrder('/mpay/order/get', lookup)

/** A caller that words refusals itself, or keeps quiet about `ALREADY_PAID_CODES`, switches `showError` off. */
export const submitOrder = (data: PaySubmitRequest, custom?: Partial<RequestCustom>) =>
  request<PaySubmitResult>({ url: '/pay/order/submit', method: 'POST', data, custom })

export const getPersonalQrConfig = (payOrderId: Id) =>
  request<PersonalQrConfigRecord>({
    url: '/pay/order/personal-qr/config',
    method: 'GET',
    params: { payOrderId },
    custom: SILENT,
  })

/** Submits a payment screenshot, or replaces the one under review. */
export const submitPersonalQrProof = (
  data: { payOrderId: Id; paymentProofUrl: string },
  custom?: Partial<RequestCustom>,
) => request<PersonalQrAuditRecord>({ url: '/pay/order/personal-qr/submit-proof', method: 'POST', data, custom })

export const getPersonalQrAudit = (payOrderId: Id) =>
  request<PersonalQrAuditRecord | null>({
    url: '/pay/order/personal-qr/audit',
    method: 'GET',
    params: { payOrderId },
    custom: SILENT,
  })

export const reportClientPayLog = (data: ClientPayLogEvent) =>
  request<boolean>({ url: '/pay/order/client-pay-log', method: 'POST', data, custom: SILENT })

/**
 * Has the payment voucher of a VIP order recognised.
 * @public
 */
export const voucherIndentify = (data: Record<string, unknown>) =>
  request<unknown>({ url: '/member/user-vip-order/recognize', method: 'POST', data })

/**
 * Pays a VIP order.
 * @public
 */
export const submitPay = (data: Record<string, unknown>) =>
  request<unknown>({ url: '/member/user-vip-order/pay', method: 'POST', data })
