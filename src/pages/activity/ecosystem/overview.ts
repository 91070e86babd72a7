// The backend has worked out every figure; here they are only worded.
import { percentOf, rateText } from '@/biz/energy/figures'
import type { CapacityTier, ComputeEcosystemOverview } from '@/tamsel/api/energy/ecosystem'
import { formatDecimal } from '@/tamsel/api/energy/helpers'
import { amountOf } from '@/tamsel/helper/number'

export interface Metric {
  field: Exclude<keyof ComputeEcosystemOverview, 'capacityTiers'>
  label: string
  caption: string
  panel: 'cyan' | 'purple' | 'blue' | 'orange'
  /** Without one, an orb is drawn. */
  icon?: 'remaining' | 'frozen' | 'sealed' | 'transferable'
  /** Only the wide cards have one. */
  wave?: 'cyan' | 'purple' | 'light-blue'
}

// biome-ignore format: one card a line
export const METRICS: Metric[] = [
  { field: 'remainingProductiveCompute', label: '剩余可产出算力', caption: '全网总算力-全网已产出算力', panel: 'cyan', icon: 'remaining', wave: 'cyan' },
  { field: 'networkProducedCompute', label: '全网产出算力', caption: '全网用户累计算力=全网封存算力+当前可传输算力', panel: 'purple', wave: 'purple' },
  { field: 'frozenCompute', label: '冻结期算力', caption: '全网冻结总量', panel: 'blue', icon: 'frozen', wave: 'light-blue' },
  { field: 'networkSealedCompute', label: '全网封存算力', caption: '含收藏家质押等受限算力', panel: 'orange', icon: 'sealed' },
  { field: 'transferableCompute', label: '当前可传输算力', caption: '全网当前可传输算力', panel: 'cyan', icon: 'transferable' },
]

/** From "0" to "100": 0.12345 → "12.34". */
export function progressPercent(progress: unknown) {
  const share = amountOf(progress)
  return percentOf(share.gt(1) ? 1 : share, 2) ?? '0'
}

export const tierRow = ({ thresholdRatio, capacityFactor, factor }: CapacityTier) => ({
  share: rateText(thresholdRatio, 0, '0%'),
  factor: formatDecimal(capacityFactor ?? factor),
})
