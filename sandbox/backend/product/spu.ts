/*
 * Serves goods on sale as pages, lists by id and single details, and lets a control change an
 * item's status and stock. Goods are filtered and sorted as the catalogue keeps them and turned
 * into answers last. Reading a detail also leaves a footprint for a known viewer.
 */
import type { GoodsSpu, SpuSortField } from '@/tamsel/api/product/spu'
import { type Call, defineArea, findByIds, listOf, pageOf, refuse } from '../core/area'
import type { World } from '../core/world'
import { catalogue, findSpu, type Goods, isInCategories, isOnSale } from './catalogue'
import { footprintsOf } from './kept-goods'
import { findStorefront } from './store'

const SORT_FIELDS: SpuSortField[] = ['price', 'salesCount', 'createTime']

/**
 * Builds new objects, so dropping the promotion fields from the SKUs leaves the catalogue's own
 * SKUs intact for settlement.
 */
const goodsAnswer = (spu: Goods): GoodsSpu => ({
  ...spu,
  store: findStorefront(spu.storeId)?.store,
  skus: spu.skus.map(({ promotionType, promotionPrice, promotionId, promotionEndTime, ...sku }) => sku),
})

function matches(spu: Goods, { keyword = '', categoryId, categoryIds, ids, storeId }: Call['query']) {
  // Both parameters are merged, and goods in any of the categories match. `filter(Number)` drops
  // '0', which therefore means no category filter.
  const categories = [...listOf(categoryIds), ...listOf(categoryId)].filter(Number)
  return (
    `${spu.name} ${spu.introduction}`.toLowerCase().includes(keyword.trim().toLowerCase()) &&
    (categories.length === 0 || isInCategories(spu.categoryId, categories)) &&
    (!ids || listOf(ids).includes(String(spu.id))) &&
    (!Number(storeId) || spu.storeId === Number(storeId))
  )
}

/**
 * An unknown or missing sort field keeps the catalogue's order. Any `sortAsc` other than the text
 * 'true' sorts downwards.
 */
function sorted(goods: Goods[], { sortField, sortAsc }: Call['query']) {
  const field = SORT_FIELDS.find(field => field === sortField)
  const direction = sortAsc === 'true' ? 1 : -1
  return field ? [...goods].sort((one, other) => direction * (one[field] - other[field])) : goods
}

const goodsOnSale = (world: World) => catalogue(world).filter(isOnSale)

interface GoodsChange {
  id: number
  status?: number
  /** New stock by SKU id. */
  stock?: Record<string, number>
}

export default defineArea({
  operations: {
    'GET /product/spu/page'({ world, query }) {
      const found = goodsOnSale(world).filter(spu => matches(spu, query))
      const { list, total } = pageOf(sorted(found, query), query)
      return { list: list.map(goodsAnswer), total }
    },

    'GET /product/spu/list-by-ids': ({ world, query }) => findByIds(goodsOnSale(world), query.ids).map(goodsAnswer),

    'GET /product/spu/get-detail'({ world, viewer, query }) {
      const spu = findSpu(world, query.id) ?? refuse(1008005000, '商品不存在')
      // This check stands before the footprint, so goods off sale are not recorded as seen.
      if (!isOnSale(spu)) refuse(1008005003, '商品已下架')
      if (viewer) footprintsOf(world, viewer).add(spu.id)
      return goodsAnswer(spu)
    },
  },

  controls: {
    /** The merchant takes an item off sale (`status` 0) or counts its stock anew. */
    changeGoods(world, { id, status, stock }: GoodsChange) {
      const spu = findSpu(world, id)
      if (!spu) throw new Error(`There is no goods item ${id}`)
      // A SKU that `stock` does not name keeps its count, and a given 0 is applied because `??`
      // passes over only null and undefined.
      for (const sku of spu.skus) sku.stock = stock?.[sku.id] ?? sku.stock
      // The item's stock must equal the sum over its SKUs: with 5 and 3 in stock, setting the
      // first to 0 gives 3.
      spu.stock = spu.skus.reduce((sum, sku) => sum + sku.stock, 0)
      spu.status = status ?? spu.status
    },
  },
})
