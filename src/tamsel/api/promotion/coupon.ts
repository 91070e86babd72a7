import { LOGIN, LOGIN_NO_LOADING, LOGIN_SILENT, NO_LOADING, SILENT } from '@/tamsel/api/options'
import { type Id, type PageQuery, type PageResult, request, requestList } from '@/tamsel/request'

export const MEMBER_COUPON_STATUS = { USABLE: 1, USED: 2, EXPIRED: 3 } as const

/** Which goods a coupon or a reward activity covers. */
export const PRODUCT_SCOPE = { ALL: 1, PRODUCT: 2, CATEGORY: 3 } as const

/** The `totalCount` of a template that never runs out. */
export const UNLIMITED_COUPONS = -1

export interface CouponBusinessScope {
  businessType: 'MALL' | 'BENEFIT' | 'PHONE_RECHARGE'
  scope: keyof typeof PRODUCT_SCOPE
  scopeValues: Id[]
}

/** What a template promises, and every coupon taken from it keeps. */
export interface CouponTerms {
  name: string
  description: string
  /** The amount an order must reach. */
  usePrice: number
  /** See `COUPON_DISCOUNT_TYPE`. */
  discountType: number
  discountPrice: number
  /** The share still paid: 85 is 8.5 折. */
  discountPercent: number | null
  /** See `COUPON_VALIDITY_TYPE`. */
  validityType: number
  validStartTime: number | null
  validEndTime: number | null
  /** Days after taking. */
  fixedStartTerm: number | null
  fixedEndTerm: number | null
  productScope?: number
  productScopeValues?: Id[]
  /** Replaces `productScope` when present, even when empty. */
  businessScopes?: CouponBusinessScope[] | null
}

export interface CouponTemplate extends CouponTerms {
  id: number
  totalCount: number
  takeCount: number
  canTake: boolean
}

export interface MemberCoupon extends CouponTerms {
  id: number
  status: number
  validStartTime: number
  validEndTime: number
}

/** `ids` are joined by ",". */
export const getCouponTemplateListByIds = (ids: string) =>
  requestList<CouponTemplate>({
    url: '/promotion/coupon-template/list-by-ids',
    method: 'GET',
    params: { ids },
    custom: SILENT,
  })

/** At most `count` templates that apply to the goods item, `productScope` being `PRODUCT_SCOPE.PRODUCT`. */
export const getCouponTemplateList = (spuId: Id, productScope: number, count: number) =>
  requestList<CouponTemplate>({
    url: '/promotion/coupon-template/list',
    method: 'GET',
    params: { spuId, productScope, count },
    custom: SILENT,
  })

export const getCouponTemplatePage = (params: PageQuery) =>
  request<PageResult<CouponTemplate>>({
    url: '/promotion/coupon-template/page',
    method: 'GET',
    params,
    custom: NO_LOADING,
  })

export const getCouponTemplate = (id: Id) =>
  request<CouponTemplate>({ url: '/promotion/coupon-template/get', method: 'GET', params: { id } })

export const getCouponPage = (params: PageQuery & { status: number }) =>
  request<PageResult<MemberCoupon>>({ url: '/promotion/coupon/page', method: 'GET', params, custom: LOGIN_NO_LOADING })

export const getCoupon = (id: Id) =>
  request<MemberCoupon>({ url: '/promotion/coupon/get', method: 'GET', params: { id }, custom: LOGIN })

/** The caller announces the success: the answer's `msg` words it. */
export const takeCoupon = (templateId: Id) =>
  request<boolean>({
    url: '/promotion/coupon/take',
    method: 'POST',
    data: { templateId },
    custom: { ...LOGIN, loadingMsg: '领取中' },
  })

export const getUnusedCouponCount = () =>
  request<number>({ url: '/promotion/coupon/get-unused-count', method: 'GET', custom: LOGIN_SILENT })
