/*
 * Reads a page of coupons from one of two endpoints and gives both the same row shape, where
 * `held` or `template` tells the source.
 */
import {
  type CouponTemplate,
  getCouponPage,
  getCouponTemplatePage,
  type MemberCoupon,
} from '@/tamsel/api/promotion/coupon'
import { type PageQuery, type PageResult, unwrap } from '@/tamsel/request'

type CouponRow = { id: number; template?: CouponTemplate; held?: MemberCoupon }

/** The member's coupons of one status; without a status, the templates. */
export async function readCoupons(query: PageQuery, status?: number): Promise<PageResult<CouponRow>> {
  if (status) {
    const page = await unwrap(getCouponPage({ ...query, status }))
    // `id` is the held coupon's own. Without a page or list, `list` stays undefined.
    return { ...page, list: page?.list?.map(held => ({ id: held.id, held })) }
  }
  const page = await unwrap(getCouponTemplatePage(query))
  return { ...page, list: page?.list?.map(template => ({ id: template.id, template })) }
}
