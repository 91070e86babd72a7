import { computed, type Ref, shallowReactive, watch } from 'vue'
import { computeComboBadgeRate } from '@/biz/storefront/compute-badge'
import { type GoodsSpu, getSpuDetail } from '@/tamsel/api/product/spu'
import { ORDER_DELIVERY_TYPE, type SettlementResult } from '@/tamsel/api/trade/order'
import { dataOf, type Id } from '@/tamsel/request'

const isPickupOnly = ({ deliveryTypes }: GoodsSpu) =>
  deliveryTypes?.length === 1 && deliveryTypes[0] === ORDER_DELIVERY_TYPE.PICK_UP

/** What only the goods records tell about an order. Each is fetched once; a failed one waits for the next settlement. */
export function useOrderedGoods(settlement: Ref<SettlementResult | undefined>) {
  /** Null while the lookup is under way. */
  const records = shallowReactive(new Map<Id, GoodsSpu | null>())
  const spuIds = computed(() => [...new Set(settlement.value?.items.map(({ spuId }) => spuId))].filter(Boolean))
  const goods = computed(() => spuIds.value.flatMap(spuId => records.get(spuId) ?? []))

  async function lookUp(spuId: Id) {
    records.set(spuId, null)
    const record = await dataOf(getSpuDetail(spuId))
    if (record === undefined) records.delete(spuId)
    else records.set(spuId, record)
  }

  watch(settlement, () => Promise.all(spuIds.value.filter(spuId => !records.has(spuId)).map(lookUp)))

  return {
    /** The highest compute deduction of each goods item that has one. */
    computeRates: computed(() =>
      goods.value.flatMap(record => {
        const rate = computeComboBadgeRate(record)
        return rate ? { spuId: record.id, rate } : []
      }),
    ),
    pickupOnlyGoods: computed(() => goods.value.filter(isPickupOnly)),
  }
}
