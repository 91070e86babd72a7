import { markRaw } from 'vue'
import {
  getProductList,
  type RightsCategory,
  type RightsProductList,
  type RightsProductRecord,
} from '@/tamsel/api/rights'
import { itemsOf } from '@/tamsel/helper/list'
import { fieldsOf } from '@/tamsel/helper/record'
import { unwrap } from '@/tamsel/request'
import { normalizeRightsProduct, type RightsProduct } from '../product'

const ONLY_PAGE = { pageNo: 1, pageSize: 200 }

export interface GoodsSort {
  sortType: 'default' | 'price'
  priceOrder: 'asc' | 'desc'
}

export function goodsOf(answer: RightsProductList | null | undefined) {
  const { list, records, data } = fieldsOf(answer)
  const rows = itemsOf<RightsCategory & RightsProductRecord>(list || records || data || answer)
  return rows.flatMap((row, rowAt) => {
    const products = itemsOf<RightsProductRecord>(row.products)
    const isProduct = products.length === 0 && row.id && row.name && row.price !== undefined
    if (isProduct) return normalizeRightsProduct(row, {}, rowAt)
    return products.map((product, at) => normalizeRightsProduct(product, row, rowAt + at))
  })
}

/** Nothing when there are no goods. They never change, so none of the two hundred needs watching. */
export async function loadRightsProducts(filter: { categoryId?: string; name?: string }) {
  const goods = goodsOf(await unwrap(getProductList({ ...filter, ...ONLY_PAGE })))
  return goods.length > 0 ? markRaw(goods) : undefined
}

export const afterPriceTap = ({ sortType, priceOrder }: GoodsSort): GoodsSort => ({
  sortType: 'price',
  priceOrder: sortType === 'price' && priceOrder === 'asc' ? 'desc' : 'asc',
})

export function sortedGoods(goods: RightsProduct[], { sortType, priceOrder }: GoodsSort) {
  const direction = priceOrder === 'asc' ? 1 : -1
  return sortType === 'price' ? [...goods].sort((a, b) => direction * (a.price - b.price)) : goods
}
