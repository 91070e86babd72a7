import { getSettlementProduct } from '@/tamsel/api/product/spu'
import { dataOf } from '@/tamsel/request'
import { mergeSettlementPromotions } from './promotion'

/** The same goods, marked with their promotions. When those cannot be read, the goods keep their own prices. */
export async function withPromotions<Goods extends { id: number }>(goods: Goods[]) {
  const ids = goods.map(({ id }) => id).join(',')
  if (ids) mergeSettlementPromotions(goods, await dataOf(getSettlementProduct(ids)))
  return goods
}
