import type { GoodsSku, GoodsSpu } from '@/tamsel/api/product/spu'
import categories from '../../data/categories.json' with { type: 'json' }
import goodsSeeds from '../../data/goods.json' with { type: 'json' }
import { findById } from '../core/area'
import { seeded } from '../core/seed'
import { type World, worldState } from '../core/world'

/** A goods item as the backend keeps it. Its SKUs carry their promotions, which only settlement may tell. */
export interface Goods extends GoodsSpu {
  storeId: number
  status: number
  createTime: number
}

export interface GoodsLine {
  spu: Goods
  sku: GoodsSku
}

/** All goods, those off sale too, in the default order. */
export const catalogue = worldState(world => seeded<Goods[]>(world, goodsSeeds))

export const isOnSale = (spu: Goods) => spu.status === 1

export const findSpu = (world: World, spuId: unknown) => findById(catalogue(world), spuId)

export function findSku(world: World, skuId: unknown): GoodsLine | undefined {
  for (const spu of catalogue(world)) {
    const sku = findById(spu.skus, skuId)
    if (sku) return { spu, sku }
  }
}

/** Sells pieces of a SKU; a negative count puts them back. */
export function sellStock({ spu, sku }: GoodsLine, count: number) {
  sku.stock -= count
  spu.stock -= count
  spu.salesCount += count
}

type Ids = readonly (number | string)[]

/** Whether the category is one of `ids`, or lies below one of them. */
export function isInCategories(categoryId: number, ids: Ids): boolean {
  if (ids.some(id => Number(id) === categoryId)) return true
  const parentId = findById(categories, categoryId)?.parentId
  return parentId ? isInCategories(parentId, ids) : false
}

export const SCOPE = { ALL: 1, PRODUCT: 2, CATEGORY: 3 }

/** Whether the `productScope` of a coupon or a reward activity, with its goods or category ids, covers an item. */
export function isInScope(spu: Goods, productScope: number | undefined, ids: Ids = []) {
  if (productScope === SCOPE.PRODUCT) return ids.some(id => Number(id) === spu.id)
  if (productScope === SCOPE.CATEGORY) return isInCategories(spu.categoryId, ids)
  return productScope === SCOPE.ALL
}
