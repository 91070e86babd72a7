import { computed, type Ref, reactive, watch } from 'vue'
import { computeComboBadgeRate } from '@/biz/storefront/compute-badge'
import { getSpuDetail } from '@/tamsel/api/product/spu'
import type { SettlementResult } from '@/tamsel/api/trade/order'
import { dataOf, type Id } from '@/tamsel/request'

/** The highest compute deduction of each goods item that has one. A failed lookup waits for the next settlement. */
export function useComputeRates(settlement: Ref<SettlementResult | undefined>) {
  /** Null for goods without a rate, and while the lookup is under way. */
  const rates = reactive(new Map<Id, string | null>())
  const spuIds = computed(() => [...new Set(settlement.value?.items.map(({ spuId }) => spuId))].filter(Boolean))

  async function lookUp(spuId: Id) {
    rates.set(spuId, null)
    const goods = await dataOf(getSpuDetail(spuId))
    if (goods === undefined) rates.delete(spuId)
    else rates.set(spuId, computeComboBadgeRate(goods))
  }

  watch(settlement, () => Promise.all(spuIds.value.filter(spuId => !rates.has(spuId)).map(lookUp)))

  return computed(() =>
    spuIds.value.flatMap(spuId => {
      const rate = rates.get(spuId)
      return rate ? { spuId, rate } : []
    }),
  )
}
