import { type ApiClientOptions, apiClient, type Id, type PageQuery, type PageResult } from '@/tamsel/request'
import { NO_LOADING } from '../options'
import type { Decimal, ListOrPage } from '../values'

// Money in this area is yuan with up to two decimals; only the fields that end in "Cent" are fen.

/** The kind of a product, an order or a saved account. The cashier numbers the same two kinds the other way round. */
export const RECHARGE_ORDER_TYPE = { ELECTRICITY: 1, PHONE: 2 } as const
export type RechargeOrderType = (typeof RECHARGE_ORDER_TYPE)[keyof typeof RECHARGE_ORDER_TYPE]

export const RECHARGE_PAY_STATUS = { UNPAID: 0, PAID: 1, CLOSED: 2, PROOF_IN_REVIEW: 3 } as const

export const RECHARGE_ORDER_STATUS = {
  NOT_STARTED: 0,
  TO_SUBMIT: 5,
  SUBMITTING: 8,
  RECHARGING: 10,
  FAILED: 20,
  CANCELLING: 30,
  CLOSED: 40,
  PARTLY_CREDITED: 90,
  CREDITED: 100,
  REFUNDING: 110,
  REFUNDED: 120,
  MANUAL_CHECK: 130,
} as const

export const RECHARGE_AFTER_SALE_STATUS = { NONE: 0, IN_PROGRESS: 10, REFUNDED: 20, CLOSED: 30 } as const

/** A ticket with any other `afterStatus` is closed. */
export const OPEN_TICKET_STATUSES: readonly number[] = [10, 15]

/** An order with one of these `payType`s was paid, and is refunded, in points. */
export const POINT_PAY_TYPES: readonly number[] = [3, 4]

const ELECTRICITY_COMBO_CATEGORY = 2

const NO_LOGIN = { auth: false }
const ANONYMOUS = { auth: false, isToken: false }

// Products

export interface RechargeProduct {
  id: Id
  parentId?: Id
  type: RechargeOrderType
  status?: number
  /** The face value. */
  denomination: Decimal
  /** The share of the face value that the member pays: 0.95 is 9.5折. */
  userDiscountRate?: Decimal
  name?: string
  subName?: string
  title?: string
  /** The paying unit of an electricity product. */
  carrier?: string
  isDefaultSelected?: boolean
}

export const getPhoneGood = (query: object = {}, options?: ApiClientOptions) =>
  apiClient.get<RechargeProduct[]>(
    'recharge/product/list',
    { type: RECHARGE_ORDER_TYPE.PHONE, ...query },
    { ...options, ...ANONYMOUS },
  )

export const getEleGood = (query: object = {}) =>
  apiClient.get<ListOrPage<RechargeProduct>>(
    'recharge/product/list',
    { type: RECHARGE_ORDER_TYPE.ELECTRICITY, ...query },
    { ...ANONYMOUS, ...NO_LOADING },
  )

/** @public */
export const getEleType = (query: object = {}) =>
  apiClient.get('recharge/product/combo-list', { category: ELECTRICITY_COMBO_CATEGORY, ...query }, NO_LOGIN)

// Placing and paying an order

export interface ElectricityAccountDetails {
  province?: string
  city?: string
  area?: string
  /** The paying unit. */
  cardType?: string
  accountType?: string
  /** The last six characters of the holder's identity number. */
  identityLast?: string
}

export interface RechargePrecheck {
  /** The pre-check and the creation of one submission carry the same number. */
  clientRequestNo: string
  productId: Id
  rechargeAccount: string
}

export interface NewRechargeOrder extends RechargePrecheck, ElectricityAccountDetails {
  preOrderToken: string
  /** The holder's name, when the member wants it checked against the phone number. */
  telName?: string
  couponIds?: Id[]
}

export interface RechargeOrderAmounts {
  basePayAmountCent?: number
  couponDiscountCent?: number
  payAmountCent?: number
}

export interface ComputePayOverviewQuery {
  quotaType?: 'RECHARGE' | 'MALL'
  /** Sent for mall orders only. */
  merchantOrderId?: Id
}

export interface ComputePayOverview {
  enabled?: boolean
  /** The percentage of an order that compute may pay for the member's identity. */
  comboMaxRate?: Decimal
  comboMaxRateIdentity?: string
  /** `null` at the highest identity; absent when the backend says nothing about higher ones. */
  nextComboMaxRate?: Decimal | null
  nextComboMaxRateIdentity?: string | null
  quotaLimited?: boolean
  monthlyQuota?: Decimal
  remainingQuota?: Decimal
  availableCompute?: Decimal
  frozenCompute?: Decimal
  feeRate?: Decimal
}

/** Answers the `preOrderToken` that the creation spends. */
export const precheckRechargeOrder = (order: RechargePrecheck) =>
  apiClient.post<string>('recharge/order/precheck', order)

export const createRechargeOrder = (order: NewRechargeOrder) =>
  apiClient.post<{ orderId?: Id; payOrderId?: Id }>('recharge/order/create', order)

export const getRechargeOrder = (id: Id, options?: ApiClientOptions) =>
  apiClient.get<RechargeOrderAmounts>('recharge/order/get', { id }, options)

export const getComputePayOverview = (query: ComputePayOverviewQuery = {}, options?: ApiClientOptions) =>
  apiClient.get<ComputePayOverview>('recharge/order/compute-pay/overview', query, options)

/** @public */
export const payRechargeOrderWithCompute = (payment: object) => apiClient.post('recharge/order/compute-pay', payment)

// Placed orders

export interface RechargeOrderPayment {
  payOrderId?: Id
  payType?: number
  payChannelCode?: string
  payChannelCodeDesc?: string
  /** Paid partly in compute and partly through a channel. */
  comboPayment?: boolean
  channelPaymentDesc?: string
  channelPaidAmount?: number
  computePaidAmount?: Decimal
  payAmount?: number
  paymentAmount?: number
  /** Total and fee count in `paymentUnit`: "元" or "算力". */
  paymentTotal?: Decimal
  paymentFee?: Decimal
  paymentUnit?: string
  discountAmount?: number
  couponDiscountAmount?: Decimal
  refundAmount?: Decimal
  refundPrice?: Decimal
  monthlyQuotaLimit?: Decimal
  monthlyQuotaRemaining?: Decimal
}

export interface RechargeOrderDetails extends ElectricityAccountDetails {
  rechargeAccount?: string
  /** The carrier of a phone number. */
  basicCarrier?: string
}

export interface RechargeOrder extends RechargeOrderPayment {
  /** Also the order number that users see and that `orderNo` asks for. */
  id: Id
  orderType: RechargeOrderType
  payStatus: number
  orderStatus: number
  afterSaleStatus?: number
  /** 0 when the uncredited part is refunded by itself, without a ticket. */
  isAfterSale?: number
  /** May come masked; `getRechargeOrderAccount` has it in full. */
  rechargeAccount?: string
  appRechargeUserOrderDetailRespVO?: RechargeOrderDetails
  productName?: string
  /** The face value. */
  costPrice: number
  /** The part of the face value that was credited. */
  successPrice?: number
  thirdErrorMsg?: string
  /** Expected hours until the money is credited. */
  creditingTime?: number
  /** Seconds left to pay, despite its name. */
  cancelTime?: number
  remainingPaySeconds?: number
  estimatedOrderCancellationTime?: string
  estimatedRefundTime?: number
  createTime: number
  payTime?: number
  /** When the provider credited or failed the top-up. */
  thirdTime?: number
  updateTime?: number
}

export interface RechargeOrderQuery extends PageQuery {
  orderType: RechargeOrderType
  /** The empty text asks for every status. */
  orderStatus?: number | ''
  orderNo?: string
  time?: string
  keyword?: string
}

/** Older backends call the list `records`. */
export type RechargePage<Item> = Partial<PageResult<Item>> & { records?: Item[] }

export const getOrderList = (query: RechargeOrderQuery) =>
  apiClient.get<RechargePage<RechargeOrder>>('recharge/user-order/list', query)

export const getOrderInfo = (query: { orderNo: Id }) =>
  apiClient.get<RechargeOrder>('recharge/user-order/get-order-info', query)

export const getRechargeOrderAccount = (id: Id) => apiClient.get<string>('recharge/order/account', { id }, NO_LOADING)

export const deleteExpiredOrder = (id: Id) => apiClient.post(`recharge/order/delete?id=${encodeURIComponent(id)}`)

/** @public */
export const cancelOrder = (query: object) => apiClient.get('recharge/user-order/cancel-order', query)

/** @public */
export const dropOrder = (query: object) => apiClient.get('recharge/user-order/phone-cancel-order', query)

// After-sale

export interface NewRechargeAfterSaleTicket {
  orderNo: Id
  reason: string
  contact: string
  /** The address of the screen recording, or empty. */
  video: string
}

export interface RechargeAfterSaleTicket extends NewRechargeAfterSaleTicket {
  id: Id
  orderType: RechargeOrderType
  afterStatus?: number
  result?: string
  createTime?: number
  updateTime?: number
  /** Only `aftersaleInfo` answers it. */
  appRechargeUserOrderVO?: RechargeOrder
}

export const afterSaleAdd = (ticket: NewRechargeAfterSaleTicket) =>
  apiClient.post('recharge/user-order-after-sale/add', ticket)

export const aftersaleList = (query: PageQuery) =>
  apiClient.get<RechargeAfterSaleTicket[] | RechargePage<RechargeAfterSaleTicket>>(
    'recharge/user-order-after-sale/list',
    query,
  )

export const aftersaleInfo = (query: { orderNo: Id }) =>
  apiClient.get<RechargeAfterSaleTicket>('recharge/user-order-after-sale/query-by-order-no', query)

// Numbers topped up before

export interface RechargePhoneRecord {
  rechargeAccount?: string
  /** Holds the number when `rechargeAccount` is empty. */
  phone?: string
  remark?: string
  province?: string
  city?: string
  /** How many times it was topped up. */
  rechargeNum?: number
}

export const rechargeHistory = (query: Partial<PageQuery> = {}, options?: ApiClientOptions) =>
  apiClient.get<RechargePage<RechargePhoneRecord>>(
    'recharge/user-phone-record/list',
    { pageNo: 1, pageSize: 20, ...query },
    options,
  )

/** @public */
export const addRemark = (record: object) => apiClient.post('recharge/user-phone-record/update', record)

/** @public */
export const removeHistory = (record: object) => apiClient.post('recharge/user-phone-record/remove', record)

// The older flow, which orders without a pre-check

export const createPhone = (order: object) => apiClient.post('recharge/user-order/create-phone', order)

/** @alias */
export const phoneRecharge = createPhone

export const createElectric = (order: object) => apiClient.post('recharge/user-order/create-electric', order)

/** @alias */
export const electricRecharge = createElectric

/** @public */
export const checkPhone = (phone: object) => apiClient.post('recharge/user-order/check-phone', phone)

/** @public */
export const checkRechargeAccount = (account: object) =>
  apiClient.post('recharge/user-order/check-recharge-account', account)

/** @public */
export const isVip = (query?: object) => apiClient.get('vip/fun-user-vip/is-vip', query, NO_LOGIN)

/** @public */
export const searchPhone = (query: object) => apiClient.get('fastCharge/searchPhone', query, NO_LOGIN)
