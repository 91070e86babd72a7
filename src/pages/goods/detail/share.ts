/*
 * Builds the share of a goods item, giving the link its id and introduction and the poster its
 * prices in yuan.
 */
import type { GoodsSpu } from '@/tamsel/api/product/spu'
import { fenToYuan } from '@/tamsel/helper/money'
import { getShareInfo } from '@/tamsel/platform/share'
import { SHARE_PAGE } from '@/tamsel/platform/spm'
import { absoluteMediaUrl } from '@/tamsel/router/url'

export function goodsShareInfo({ id, name, introduction, picUrl, price, marketPrice }: GoodsSpu) {
  // Shared by link and poster, so that both show the same title and picture.
  const face = { title: name, image: absoluteMediaUrl(picUrl) }
  return getShareInfo(
    { ...face, desc: introduction, params: { page: SHARE_PAGE.GOODS.code, query: id } },
    { ...face, type: 'goods', price: fenToYuan(price), original_price: fenToYuan(marketPrice) },
  )
}
