import { getSpuDetail } from '@/tamsel/api/product/spu'
import { getCombinationActivityListByIds } from '@/tamsel/api/promotion/combination'
import { getPointActivityListByIds } from '@/tamsel/api/promotion/point'
import { getSeckillActivityListByIds } from '@/tamsel/api/promotion/seckill'
import type { CardGoods } from '@/tamsel/components/s-goods-column/goods-card'
import { PROMOTION_TYPE } from '@/tamsel/mall/codes'
import { type Answer, dataOf, type Id } from '@/tamsel/request'

/** Goods as an activity offers them. Two activities can offer the same goods, hence the `displayKey`. */
export type ActivityGoods = CardGoods & { id: Id; activityId: Id; displayKey: string }

export interface ActivityKind {
  /** The goods page of such an activity; it takes the activity's id. */
  page: string
  /** Yields each card as it arrives, asking for one goods item at a time. */
  goodsOf(activityIds: readonly Id[]): AsyncIterable<ActivityGoods>
}

function activityKind<Activity extends { id: number; spuId: number }>(
  page: string,
  listByIds: (ids: string) => Promise<Answer<Activity[]>>,
  offer: (activity: Activity, ownPrice: number) => CardGoods,
): ActivityKind {
  return {
    page,
    async *goodsOf(activityIds) {
      if (!activityIds.length) return
      for (const activity of (await dataOf(listByIds(activityIds.join(',')))) ?? []) {
        const goods = await dataOf(getSpuDetail(activity.spuId))
        if (!goods) continue
        yield { ...goods, ...offer(activity, goods.price), activityId: activity.id, displayKey: String(activity.id) }
      }
    },
  }
}

/** An activity without a price of its own gives 0. */
export const lowerPrice = (activityPrice: number | null | undefined, ownPrice: number) =>
  Math.min(activityPrice || ownPrice, ownPrice)

export const GROUP_BUY = activityKind(
  '/pages/goods/groupon',
  getCombinationActivityListByIds,
  (activity, ownPrice) => ({
    name: activity.name,
    price: lowerPrice(activity.combinationPrice, ownPrice),
  }),
)

export const FLASH_SALE = activityKind('/pages/goods/seckill', getSeckillActivityListByIds, (activity, ownPrice) => ({
  name: activity.name,
  price: lowerPrice(activity.seckillPrice, ownPrice),
}))

export const POINTS_MALL = activityKind('/pages/goods/point', getPointActivityListByIds, activity => ({
  activityType: PROMOTION_TYPE.POINT.type,
  point: activity.point,
  pointPrice: activity.price,
  pointStock: activity.stock,
  pointTotalStock: activity.totalStock,
}))
