import { itemsOf } from '@/tamsel/helper/list'
import {
  failureOf,
  type Id,
  isSuccess,
  type PageQuery,
  type PageResult,
  type RequestCustom,
  request,
} from '@/tamsel/request'
import { LOGIN, NUMBERED, SILENT } from '../options'
import type { EnabledChannel } from '../pay/channel'
import type { SettlementCoupon } from '../trade/order'
import type { BackendTime, Decimal } from '../values'

/** Unlike every other area, benefits resolve the bare `data` and throw the backend's message. They never toast. */
export async function benefitRequest<Data>(
  path: string,
  data: object = {},
  method: 'GET' | 'POST' = 'GET',
  custom: Partial<RequestCustom> = LOGIN,
) {
  const answer = await request<Data>({
    url: `/benefit/${path}`,
    method,
    data,
    custom: { ...custom, ...SILENT },
  })
  if (isSuccess(answer)) return answer.data
  throw failureOf(answer, '服务暂不可用，请稍后重试')
}

const browse = <Data>(path: string, query?: object) => benefitRequest<Data>(path, query, 'GET', {})
const post = <Data>(path: string, body: object) => benefitRequest<Data>(path, body, 'POST')
/** For a body with a `requestId`. */
const postNumbered = <Data>(path: string, body: { requestId: string }) =>
  benefitRequest<Data>(path, body, 'POST', { ...LOGIN, ...NUMBERED })

// Catalogue

/** Whole fen, as a number or a numeric text. */
type Fen = number | string

/** What SKUs, payment options, quotes and orders say about their price. Read it with `normalizeBenefitPrice`. */
export interface BenefitPriceFields {
  /** "FIXED" or "RATIO"; legacy SKUs have no mode and only a `price`. */
  paymentMode?: string | null
  paymentConfig?: { mode?: string | null } | null
  price?: Fen | null
  cashPrice?: Fen | null
  computeAmount?: Decimal | null
  originalPrice?: Fen | null
}

export interface BenefitCategory {
  id: Id
  name: string
}

export interface BenefitPaymentOption extends BenefitPriceFields {
  id: Id
  /** The cash channels that the option allows; only a checkout names them. */
  channelCodes?: EnabledChannel[]
}

export interface BenefitSku extends BenefitPriceFields {
  id: Id
  name: string
  /** Absent when the product's stock applies. */
  stock?: number
  paymentOptions?: BenefitPaymentOption[]
}

export interface BenefitFormField {
  key: string
  label: string
  /** "PHONE", "TEXT" or "SELECT"; a type that the app does not know blocks the checkout. */
  type: string
  required?: boolean
  maxLength?: number
  options?: { label: string; value: string }[]
  placeholder?: string
  helpText?: string
}

export interface BenefitProduct {
  id: Id
  version: number
  name: string
  subtitle?: string
  coverUrl?: string
  /** Caps the stock of every SKU. */
  stock?: number
  skus: BenefitSku[]
  description?: string
  instructions?: string
  formFields?: BenefitFormField[]
  /** Whether fulfilment may ask for an SMS code after payment. */
  verification?: { enabled: boolean }
}

export const categories = () => browse('category/list').then(itemsOf<BenefitCategory>)

export const products = (query: PageQuery & { keyword?: string; categoryId?: Id }) =>
  browse<PageResult<BenefitProduct>>('product/page', query)

export const product = (id: Id) => browse<BenefitProduct>('product/get', { id })

// Checkout

export type BenefitComputeStatus = 'NONE' | 'FROZEN' | 'SETTLED' | 'RELEASED' | 'REFUNDED'

export interface NewBenefitCheckout {
  productId: Id
  skuId: Id
  /** The product's version. */
  version: number
  formValues: Record<string, string>
  requestId: string
}

export interface BenefitCheckout {
  checkoutId: Id
  price?: Fen
  paymentOptions: BenefitPaymentOption[]
  /** Set once the backend has fixed the option; the others can no longer be chosen. */
  selectedPaymentOptionId?: Id | null
  couponId?: Id | null
  computeStatus?: BenefitComputeStatus
  /** Set once the checkout is paid. */
  orderId?: Id
}

export interface BenefitCheckoutChoice {
  checkoutId: Id
  paymentOptionId: Id
  couponId?: Id | null
}

interface BenefitCouponSaving {
  /** The cash part before the coupon. */
  baseCashPrice?: Fen
  couponPrice?: Fen
}

export interface BenefitCheckoutQuote extends BenefitPriceFields, BenefitCouponSaving {
  paymentOptionId: Id
  couponId?: Id | null
  coupons?: SettlementCoupon[]
}

export const createCheckout = (draft: NewBenefitCheckout) => postNumbered<{ checkoutId: Id }>('checkout/create', draft)

export const checkout = (checkoutId: Id) => benefitRequest<BenefitCheckout>('checkout/get', { checkoutId })

export const quoteCheckout = (choice: BenefitCheckoutChoice) => post<BenefitCheckoutQuote>('checkout/quote', choice)

export const payCheckout = (choice: BenefitCheckoutChoice) => post<BenefitOrder>('checkout/pay', choice)

// Orders

export const BENEFIT_ORDER_ACTION = {
  PAY: 'PAY',
  PAY_COMPUTE: 'PAY_COMPUTE',
  CANCEL: 'CANCEL',
  READY: 'READY',
  SUBMIT_CODE: 'SUBMIT_CODE',
  REQUEST_RESEND: 'REQUEST_RESEND',
  APPLY_REFUND: 'APPLY_REFUND',
  RESUME_PAYMENT: 'RESUME_PAYMENT',
} as const
export type BenefitOrderAction = keyof typeof BENEFIT_ORDER_ACTION

export type BenefitPayStatus = 'UNPAID' | 'PAID' | 'CLOSED'

export type BenefitFulfillmentStatus =
  | 'NOT_STARTED'
  | 'QUEUED'
  | 'PROCESSING'
  | 'WAITING_USER'
  | 'USER_SUBMITTED'
  | 'SUCCEEDED'
  | 'FAILED'
  | 'REVIEW_REQUIRED'
  | 'SUSPENDED'
  | 'CLOSED'

export type BenefitRefundStatus = 'NONE' | 'REQUESTED' | 'PROCESSING' | 'SUCCEEDED' | 'REJECTED' | 'FAILED'

export type BenefitOrderFilter = 'UNPAID' | 'PROCESSING' | 'SUCCEEDED' | 'FAILED' | 'REFUND'

/** The request for an SMS code that the user relays. A new `id` is a new verification. */
export interface BenefitChallenge {
  id: Id
  status: 'WAITING' | 'REJECTED' | 'EXPIRED' | 'SUBMITTED'
  purposeText?: string
  codeLength?: number
  expiresAt?: BackendTime
  resendAvailableAt?: BackendTime
  attemptsRemaining?: number
  resendRequested?: boolean
}

export interface BenefitOrderEvent {
  id: Id
  title?: string
  displayTitle?: string
  content?: string
  displayContent?: string
  createTime: BackendTime
}

/** A change names the version that the user saw, so the backend can refuse one made on a stale order. */
export interface BenefitOrderVersion {
  id: Id
  version: number
}

export interface BenefitOrder extends BenefitOrderVersion, BenefitPriceFields, BenefitCouponSaving {
  orderNo: string
  /** The pay order of the cash part, once there is one. */
  payOrderId?: Id
  productId: Id
  productName: string
  skuName: string
  formValues?: Record<string, string>
  createTime: BackendTime
  payStatus: BenefitPayStatus
  /** "TIMEOUT", "USER_CANCEL" or another reason. */
  closeReason?: string
  /** A proof of payment to the personal QR code waits for review. */
  personalQrReview?: boolean
  computeStatus?: BenefitComputeStatus
  fulfillmentStatus: BenefitFulfillmentStatus
  refundStatus?: BenefitRefundStatus
  allowedActions?: BenefitOrderAction[]
  verificationRequired?: boolean
  userReady?: boolean
  challenge?: BenefitChallenge | null
  /** Whether the fulfilment channel sends codes itself. Absent means unknown, not no. */
  providerEnabled?: boolean
  /** "SEND_FAILED" when the code could not be sent. */
  providerState?: string
  providerMessage?: string
  providerMember?: string
  providerExpiry?: string
  /** Overrides the progress line that the app would work out. */
  progressMessage?: string
  events?: BenefitOrderEvent[]
}

export interface BenefitComputePayRequest extends BenefitOrderVersion {
  requestId: string
}

/** @public */
export const quote = (draft: object) => post('order/quote', draft)

/** @public */
export const create = (draft: object) => post('order/create', draft)

export const orders = (query: PageQuery & { status?: BenefitOrderFilter }) =>
  benefitRequest<PageResult<BenefitOrder>>('order/page', query)

export const order = (id: Id) => benefitRequest<BenefitOrder>('order/get', { id })

export const orderByPay = (payOrderId: Id) => benefitRequest<BenefitOrder>('order/get-by-pay-order', { payOrderId })

export const payCompute = (payment: BenefitComputePayRequest) => postNumbered('order/pay-compute', payment)

export const resumePayment = (seen: BenefitOrderVersion) => post('order/resume-payment', seen)

export const cancel = (seen: BenefitOrderVersion) => post('order/cancel', seen)

/** Tells the backend that the user can receive the SMS code now. */
export const ready = (seen: BenefitOrderVersion) => post('order/ready', seen)

export const submit = (body: { orderId: Id; challengeId: Id; code: string; requestId: string }) =>
  postNumbered('verification/submit', body)

export const resend = (body: { orderId: Id; version: number; challengeId?: Id }) =>
  post('verification/resend-request', body)

export const refund = (body: { orderId: Id; version: number; reason: string }) => post('refund/apply', body)
