import { MEMBER_COUPON_STATUS } from '@/tamsel/api/promotion/coupon'

/** Why a member's coupon cannot be used; nothing for one that can. */
export function spentText(status: number) {
  if (status === MEMBER_COUPON_STATUS.USABLE) return undefined
  return status === MEMBER_COUPON_STATUS.USED ? '已使用' : '已过期'
}
