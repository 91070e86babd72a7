import { onMounted, ref } from 'vue'
import { type GoodsSpu, getSettlementProduct, getSpuListByIds } from '@/tamsel/api/product/spu'
import { mergeSettlementPromotions } from '@/tamsel/mall/promotion'
import { dataOf, type Id } from '@/tamsel/request'

/** The goods that the operator picked for a block, in the backend's order. Their promotions follow a moment later. */
export function useChosenGoods(spuIds: readonly Id[] = []) {
  const goodsList = ref<GoodsSpu[]>([])
  const status = ref<'loading' | 'complete' | 'failed'>('loading')

  async function load() {
    status.value = 'loading'
    const goods = spuIds.length ? await dataOf(getSpuListByIds(spuIds)) : []
    goodsList.value = goods ?? []
    if (goods?.length) {
      const settlement = await dataOf(getSettlementProduct(goods.map(({ id }) => id).join(',')))
      mergeSettlementPromotions(goodsList.value, settlement)
    }
    status.value = goods === undefined ? 'failed' : 'complete'
  }

  onMounted(load)

  return { goodsList, status, load }
}
