import { COMPUTE_COMBO_MODE } from '@/tamsel/api/product/spu'

interface ComputeCombo {
  computeComboMode?: number | string | null
  computeComboRate?: number | string | null
}

/** The N of "算力至高抵扣 N%", or null when the item gets no such badge. */
export function computeComboBadgeRate(item: ComputeCombo | null | undefined) {
  const rate = Number(item?.computeComboRate)
  const hasOwnRate = Number(item?.computeComboMode) === COMPUTE_COMBO_MODE.OWN_RATE
  return hasOwnRate && rate > 0 && rate <= 100 ? String(rate) : null
}
