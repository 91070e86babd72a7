/*
 * Reads a page of goods, replaces unusable pictures and adds promotions. A failed answer either
 * ends in the built-in goods or throws, so that the caller can ask again. An empty page is no
 * failure.
 */
import { type FallbackProduct, fallbackProducts, withFallbackPicture } from '@/biz/storefront/fallback-catalogue'
import { type GoodsSpu, getSpuPage, type SpuPageQuery } from '@/tamsel/api/product/spu'
import { withPromotions } from '@/tamsel/mall/settlement'
import { isSuccess, messageOf, type PageQuery, type PageResult } from '@/tamsel/request'

export type GoodsFilter = Omit<SpuPageQuery, keyof PageQuery>
export type ListedGoods = (GoodsSpu | FallbackProduct) & { displayKey?: string }

/** A page of goods with their promotions. The built-in goods stand in for a first page that is empty or refused. */
export async function readGoodsPage(query: SpuPageQuery): Promise<PageResult<ListedGoods>> {
  const isFirstPage = query.pageNo === 1
  const answer = await getSpuPage(query)
  if (!isSuccess(answer)) {
    console.warn('[GoodsList] 商品列表接口不可用', answer)
    // A first page that got no answer falls through to the throw.
    if (answer && isFirstPage) return { list: fallbackProducts(), total: 0 }
    throw new Error(messageOf(answer, ''))
  }
  // Empty entries are dropped first, so a page of nothing but those counts as empty.
  const found = answer.data?.list?.filter(Boolean).map(withFallbackPicture) ?? []
  const list = found.length === 0 && isFirstPage ? fallbackProducts() : found
  return { list: await withPromotions<ListedGoods>(list), total: found.length > 0 ? answer.data.total : 0 }
}
