import { computed, reactive, shallowRef, watch } from 'vue'
import type { GoodsSku, GoodsSpu } from '@/tamsel/api/product/spu'
import { toast } from '@/tamsel/helper/toast'
import { openSelection, preselectDefaultSku, toggleValue } from './selection'

export type PickerGoods = Pick<GoodsSpu, 'name' | 'picUrl' | 'price' | 'stock' | 'skus' | 'activity_type'>

/** What `s-select-sku` answers. */
export type ChosenSku = GoodsSku & { goods_num: number }
/** What the group-buy and flash-sale pickers answer. */
export type ChosenActivitySku = GoodsSku & { count: number }

interface Options<Chosen> {
  preselect: boolean
  withCount(sku: GoodsSku, count: number): Chosen
  /** Heard at once, after every tap, and when a field of the chosen SKU changes. */
  onChange(chosen: Chosen | undefined): void
}

/** The state of a SKU picker. The properties are read once; prices and stock follow the goods record. */
export function useSkuChoice<Chosen extends GoodsSku>(
  goods: () => PickerGoods,
  { preselect, withCount, onChange }: Options<Chosen>,
) {
  const skus = () => goods().skus ?? []
  const selection = shallowRef(openSelection(skus()))
  if (preselect) selection.value = preselectDefaultSku(skus(), selection.value)

  const sku = computed(() => skus().find(({ id }) => id === selection.value.skuId))
  const chosen = computed(() => sku.value && withCount(sku.value, selection.value.count))

  watch([chosen, selection], () => onChange(chosen.value), { immediate: true })

  return reactive({
    goods: computed(goods),
    selection,
    sku,
    toggle(propertyId: number, valueId: number) {
      selection.value = toggleValue(skus(), selection.value, propertyId, valueId)
    },
    setCount(count: number) {
      selection.value = { ...selection.value, count }
    },
    /** Hands the chosen SKU on, or says why there is none to buy. */
    confirm(accept: (chosen: Chosen) => void) {
      if (!chosen.value || chosen.value.id <= 0) toast('请选择规格')
      else if (chosen.value.stock <= 0) toast('库存不足')
      else accept(chosen.value)
    },
  })
}

export type SkuChoice = Omit<ReturnType<typeof useSkuChoice>, 'confirm'>
