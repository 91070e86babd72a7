import { computed, type Ref, ref, shallowReactive, watch } from 'vue'
import { computeComboBadgeRate } from '@/biz/storefront/compute-badge'
import { type GoodsSpu, getSpuDetail } from '@/tamsel/api/product/spu'
import { ORDER_DELIVERY_TYPE, type SettlementResult } from '@/tamsel/api/trade/order'
import { within } from '@/tamsel/helper/async'
import { dataOf, type Id } from '@/tamsel/request'

/** An order can be placed without the records, so a silent line holds it back no longer than this. */
const PATIENCE_MS = 1500

const isPickupOnly = ({ deliveryTypes }: GoodsSpu) =>
  deliveryTypes?.length === 1 && deliveryTypes[0] === ORDER_DELIVERY_TYPE.PICK_UP

/** What only the goods records tell about an order. Each is fetched once; a failed one waits for the next settlement. */
export function useOrderedGoods(settlement: Ref<SettlementResult | undefined>) {
  /** Null while the lookup is under way. */
  const records = shallowReactive(new Map<Id, GoodsSpu | null>())
  const spuIds = computed(() => [...new Set(settlement.value?.items.map(({ spuId }) => spuId))].filter(Boolean))
  /** Whether the first settlement's goods have been looked up: before that, rows and the way to order may still change. */
  const areGoodsKnown = ref(false)
  const goods = computed(() => spuIds.value.flatMap(spuId => records.get(spuId) ?? []))

  async function lookUp(spuId: Id) {
    records.set(spuId, null)
    const record = await dataOf(getSpuDetail(spuId))
    if (record === undefined) records.delete(spuId)
    else records.set(spuId, record)
  }

  watch(settlement, async () => {
    const lookups = spuIds.value.filter(spuId => !records.has(spuId)).map(lookUp)
    await within(PATIENCE_MS, Promise.all(lookups), undefined)
    areGoodsKnown.value = true
  })

  return {
    areGoodsKnown,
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
