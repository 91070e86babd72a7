// Goods as a group buy, a flash sale or the points mall offers them.
import { type GoodsSku, type GoodsSpu, getSpuDetail } from '@/tamsel/api/product/spu'
import type { CombinationActivity } from '@/tamsel/api/promotion/combination'
import type { PointActivity } from '@/tamsel/api/promotion/point'
import type { SeckillActivity } from '@/tamsel/api/promotion/seckill'
import { sameId } from '@/tamsel/helper/id'
import { type Answer, currentTone, type Id, unwrap } from '@/tamsel/request'
import { PROMOTION_TYPE } from './codes'

/** A SKU that the activity does not list is sold out, so that no picker offers it. */
function offeredSkus<Product extends { skuId: number }>(
  { skus }: GoodsSpu,
  products: Product[] | undefined,
  terms: (product: Product, sku: GoodsSku) => Partial<GoodsSku>,
) {
  return (skus ?? []).map(sku => {
    const product = products?.find(({ skuId }) => sameId(skuId, sku.id))
    return { ...sku, ...(product ? terms(product, sku) : { stock: 0 }) }
  })
}

function lowest(prices: (number | undefined)[] = []) {
  const given = prices.filter(price => typeof price === 'number')
  return given.length > 0 ? Math.min(...given) : undefined
}

/** The goods' price is the lowest group price, even above their own; their own while no product has one. */
export const withGroupPrices = (goods: GoodsSpu, { products }: Pick<CombinationActivity, 'products'>): GoodsSpu => ({
  ...goods,
  price: lowest(products?.map(product => product.combinationPrice || undefined)) ?? goods.price,
  skus: offeredSkus(goods, products, (product, sku) => ({ price: product.combinationPrice ?? sku.price })),
})

export const withFlashPrices = (goods: GoodsSpu, activity: Pick<SeckillActivity, 'products' | 'stock'>): GoodsSpu => ({
  ...goods,
  activity_type: 'seckill',
  price: Math.min(goods.price, lowest(activity.products?.map(product => product.seckillPrice)) ?? goods.price),
  stock: Math.min(goods.stock, activity.stock),
  skus: offeredSkus(goods, activity.products, (product, sku) => ({
    price: product.seckillPrice,
    stock: Math.min(sku.stock, product.stock),
  })),
})

export const withPointPrices = (goods: GoodsSpu, activity: Pick<PointActivity, 'products' | 'stock'>): GoodsSpu => ({
  ...goods,
  activity_type: PROMOTION_TYPE.POINT.type,
  stock: Math.min(goods.stock, activity.stock),
  skus: offeredSkus(goods, activity.products, (product, sku) => ({
    point: product.point,
    pointPrice: product.price,
    stock: Math.min(sku.stock, product.stock),
  })),
})

/** Cut, not rounded: one left of three is 66. */
export const soldPercent = ({ stock, totalStock }: Pick<SeckillActivity, 'stock' | 'totalStock'>) =>
  totalStock > 0 ? Math.trunc((100 * (totalStock - stock)) / totalStock) : 0

/** An activity and its goods at its terms, for `useLoad`; nothing when either is missing. */
export async function readActivityGoods<Activity extends { spuId: Id }>(
  id: Id | undefined,
  getActivity: (id: Id) => Promise<Answer<Activity>>,
  atItsTerms: (goods: GoodsSpu, activity: NoInfer<Activity>) => GoodsSpu,
) {
  const alike = currentTone()
  const activity = id ? await unwrap(getActivity(id)) : undefined
  const goods = activity && (await alike(() => unwrap(getSpuDetail(activity.spuId))))
  return activity && goods ? { activity, goods: atItsTerms(goods, activity) } : undefined
}
