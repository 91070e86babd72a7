import { MEMBER_COUPON_STATUS } from '@/tamsel/api/promotion/coupon'

/** The coupon centre lists templates, and so has no status. `type` names the tab in a query. */
export const MALL_COUPON_STATUS: { name: string; type: string; status?: number }[] = [
  { name: '领券中心', type: 'all' },
  { name: '已领取', type: 'geted', status: MEMBER_COUPON_STATUS.USABLE },
  { name: '已使用', type: 'used', status: MEMBER_COUPON_STATUS.USED },
  { name: '已失效', type: 'expired', status: MEMBER_COUPON_STATUS.EXPIRED },
]

/** A word that names no tab opens the last. */
export function tabOfType(named: string | undefined) {
  const index = MALL_COUPON_STATUS.findIndex(({ type }) => type === (named || 'all'))
  return index < 0 ? MALL_COUPON_STATUS.length - 1 : index
}
