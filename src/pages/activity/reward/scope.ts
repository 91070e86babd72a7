import type { SpuPageQuery } from '@/tamsel/api/product/spu'
import { PRODUCT_SCOPE } from '@/tamsel/api/promotion/coupon'
import type { RewardActivity } from '@/tamsel/api/promotion/reward-activity'

/** Which goods to ask for. `productSpuIds` holds goods or categories, as the scope says. */
export function scopeFilter(activity?: RewardActivity): Pick<SpuPageQuery, 'ids' | 'categoryIds'> {
  const ids = activity?.productSpuIds?.join(',')
  if (activity?.productScope === PRODUCT_SCOPE.PRODUCT) return { ids }
  return activity?.productScope === PRODUCT_SCOPE.CATEGORY ? { categoryIds: ids } : {}
}
