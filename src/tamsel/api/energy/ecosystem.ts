import { apiClient } from '@/tamsel/request'
import type { Decimal } from '../values'

/** Once `thresholdRatio` of the cap is produced, all output is multiplied by `capacityFactor`. */
export interface CapacityTier {
  thresholdRatio: Decimal
  capacityFactor?: Decimal
  /** Another name of `capacityFactor`. */
  factor?: Decimal
}

export interface ComputeEcosystemOverview {
  /** The cap on all compute that can ever be produced. */
  ecosystemTotalCompute?: Decimal
  remainingProductiveCompute?: Decimal
  /** The sealed compute plus the transferable compute. */
  networkProducedCompute?: Decimal
  networkSealedCompute?: Decimal
  transferableCompute?: Decimal
  frozenCompute?: Decimal
  /** From 0 to 1. */
  ecosystemProgress?: Decimal
  capacityTiers?: CapacityTier[]
}

export const getOverview = () => apiClient.get<ComputeEcosystemOverview>('/energy/compute-ecosystem/overview')
