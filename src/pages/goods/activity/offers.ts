// What the activity goods pages ask for their goods, and what their buttons say.
import type { GoodsSku, GoodsSpu } from '@/tamsel/api/product/spu'
import type { CombinationActivity } from '@/tamsel/api/promotion/combination'
import type { PointActivity } from '@/tamsel/api/promotion/point'
import { ACTIVITY_STATUS } from '@/tamsel/mall/codes'

/** Before its start the button only says so: it still opens the picker. */
export function groupButton(
  activity: Pick<CombinationActivity, 'startTime' | 'endTime' | 'price'>,
  goods: Pick<GoodsSpu, 'price' | 'stock'>,
  sku: Pick<GoodsSku, 'price' | 'count'> | undefined,
  now: number,
) {
  const off = goods.stock <= 0
  const fen = (sku?.price || activity.price || goods.price) * (sku?.count ?? 0) || goods.price
  if (activity.startTime > now) return { fen, off, label: '未开始' }
  if (activity.endTime <= now) return { fen, off, label: '已结束' }
  return { fen, off, label: off ? '已售罄' : '立即开团' }
}

export function flashButton(awaitsStart: boolean, { stock }: Pick<GoodsSpu, 'stock'>) {
  if (awaitsStart) return { off: true, label: ACTIVITY_STATUS.WAIT_START }
  return stock > 0 ? { off: false, label: '立即秒杀' } : { off: true, label: '已售罄' }
}

/** What one piece costs: points, and cash on top. */
export const pointsPrice = (
  activity: Pick<PointActivity, 'point' | 'price'>,
  sku?: Pick<GoodsSku, 'point' | 'pointPrice'>,
) => (sku ? { point: sku.point ?? 0, fen: sku.pointPrice ?? 0 } : { point: activity.point, fen: activity.price })
