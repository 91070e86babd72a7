import { NO_LOADING } from '@/tamsel/api/options'
import {
  type Answer,
  type ApiClientOptions,
  apiClient,
  type Id,
  type PageQuery,
  type PageResult,
} from '@/tamsel/request'

/** The coupons of the life services. The mall's own are in `promotion/coupon`. */
export const COUPON_BUSINESS_TYPE = { EXPRESS: 1, PHONE: 2, ELECTRICITY: 3 } as const

/** A `couponType` of 3 takes off a percentage; every other one an amount. */
export const SERVICE_COUPON_TYPE = { PERCENT: 3 } as const

/** Amounts in this area are yuan, as numbers or as text. */
type Yuan = number | string
type Flag = boolean | number | string

/** The backend has several names for the same thing; readers take the first that is present. */
export interface ServiceCouponTerms {
  id?: Id
  businessType?: number
  couponName?: string
  couponType?: number
  type?: number
  templateType?: number
  discountAmount?: Yuan
  discount_amount?: Yuan
  couponAmount?: Yuan
  discountValue?: Yuan
  amount?: Yuan
  discountLimitAmount?: Yuan
  discount_limit_amount?: Yuan
  thresholdAmount?: Yuan
  validEndTime?: number | string
  registeredMobileOnly?: Flag
  naturalMonthLimitOne?: Flag
}

export interface ServiceCouponTemplate extends ServiceCouponTerms {
  templateId?: Id
  batchNo?: string
  displayCouponName?: string
  quantity?: number
  validDays?: number
}

export interface ServiceCoupon extends ServiceCouponTerms {
  couponUserId?: Id
  /** What is left to pay with this coupon. */
  payAmount?: Yuan
  usable?: boolean
  unavailableReason?: string
}

export interface CouponPackageRecord {
  id: Id
  activityName?: string
  salePrice?: Yuan
  originalPrice?: Yuan
  totalFaceValue?: Yuan
  faceValueSaveAmount?: Yuan
  saveAmount?: Yuan
  couponCount?: number
  canBuy?: boolean
  items?: ServiceCouponTemplate[]
}

export interface CouponSelectList {
  usableList: ServiceCoupon[]
  unusableList: ServiceCoupon[]
  usableCount: number
  bestCouponUserId: Id | null
}

/** A member's coupon as the recharge pages list it. */
export interface RechargeCoupon {
  id: string
  couponUserId: Id
  name: string
  /** Yuan, or the "8.5" of 8.5折. */
  amount: string
  couponType: number
  isDiscount: boolean
  discountLimitAmount: string
  thresholdText: string
  expireDate: string
  /** What the backend says is left to pay with it. */
  payAmount: string
  usable: boolean
  reason: string
  /** The reason names something that the member can do about it. */
  action: boolean
  ruleTags: string[]
  raw: ServiceCoupon
}

/** A chosen coupon, with the order that it was chosen for. */
export interface StoredRechargeCoupon extends RechargeCoupon {
  orderAmount: number
  /** Empty for electricity. */
  rechargeMobile: string
  sourcePage?: 'recharge-index'
}

type Fields = Record<string, unknown>

/** A single id stands for the record that holds it under `field`. */
const keyed = (field: string, idOrRecord: Id | Fields) =>
  typeof idOrRecord === 'object' ? idOrRecord : { [field]: idOrRecord }

export const getCouponPackageList = (query: { businessType: number }, options?: ApiClientOptions) =>
  apiClient.get<CouponPackageRecord[]>('coupon/package/list', query, options)

/** @public */
export const getCouponPackageDetail = (id: Id | Fields) =>
  apiClient.get<CouponPackageRecord>('coupon/package/get', keyed('id', id))

/** @public */
export const createCouponPackageOrder = (packageId: Id | Fields) =>
  apiClient.post('coupon/package-order/create', keyed('packageId', packageId), { loadingMsg: '创建订单中' })

/** @public */
export const claimCouponPackageOrder = (orderItemId: Id | Fields) =>
  apiClient.post('coupon/package-order/claim', keyed('orderItemId', orderItemId), { loadingMsg: '领取中' })

/** @public */
export const getCouponPackageClaimableList = (orderId: Id | Fields) =>
  apiClient.get<ServiceCouponTemplate[]>('coupon/package-order/claimable-list', keyed('orderId', orderId))

/** @public */
export const getCouponPackageOrderDetail = (id: Id | Fields) =>
  apiClient.get('coupon/package-order/get', keyed('id', id))

/** @public */
export const getCouponPackageOrderPage = (query: PageQuery & Fields) =>
  apiClient.get<PageResult<unknown>>('coupon/package-order/page', query)

/** @public */
export const getCouponPackageOrderSummaryPage = (query: PageQuery & Fields) =>
  apiClient.get<PageResult<unknown>>('coupon/package-order/summary-page', query)

/** @public */
export const refundCouponPackageOrder = (refund: Fields) => apiClient.post('coupon/package-order/refund', refund)

/** @public */
export const getCouponUserDetail = (id: Id | Fields) => apiClient.get<ServiceCoupon>('coupon/user/get', keyed('id', id))

/** @public */
export const getCouponUserPage = (query: PageQuery & { businessType?: number; status?: number }) =>
  apiClient.get<PageResult<ServiceCoupon>>('coupon/user/page', query)

/** @public */
export const getNewUserGiftPreview = (options?: ApiClientOptions) =>
  apiClient.get('coupon/issue-activity/new-user/preview', {}, { noAuth: true, ...NO_LOADING, ...options })

/** @public */
export const getNewUserHomePopup = (options?: ApiClientOptions) =>
  apiClient.get('coupon/issue-activity/new-user/home-popup', {}, { ...NO_LOADING, ...options })

/** @public */
export const readNewUserHomePopup = (popup: Fields, options?: ApiClientOptions) =>
  apiClient.post('coupon/issue-activity/new-user/home-popup/read', popup, { ...NO_LOADING, ...options })

/**
 * Top-ups take no coupons: the backend has no such choice to ask for, so it is empty. The recharge pages are ready for
 * one; they need only an answer with coupons here.
 */
export const getCouponSelectList = async (
  _query?: Fields,
  _options?: ApiClientOptions,
): Promise<Answer<CouponSelectList>> => ({
  code: 0,
  msg: '',
  data: { usableList: [], unusableList: [], usableCount: 0, bestCouponUserId: null },
})
