/*
 * Builds the share of an activity, whose link leads to the activity while its picture and original
 * price come from the goods.
 */
import type { GoodsSpu } from '@/tamsel/api/product/spu'
import { fenToYuan } from '@/tamsel/helper/money'
import { getShareInfo } from '@/tamsel/platform/share'
import type { SHARE_PAGE } from '@/tamsel/platform/spm'
import { absoluteMediaUrl } from '@/tamsel/router/url'

/** `price` is the poster's, as it is to be read. */
export function activityShareInfo(
  { code }: (typeof SHARE_PAGE)[keyof typeof SHARE_PAGE],
  { activity, goods }: { activity: { id: number; name: string }; goods: GoodsSpu },
  price = fenToYuan(goods.price),
) {
  // Title and picture are the same for the link and the poster.
  const face = { title: activity.name, image: absoluteMediaUrl(goods.picUrl) }
  // The query carries the activity's id, not that of the goods.
  return getShareInfo(
    { ...face, params: { page: code, query: activity.id } },
    { ...face, type: 'goods', price, original_price: fenToYuan(goods.marketPrice) },
  )
}
