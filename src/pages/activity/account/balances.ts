import { compactAmount, ungrouped } from '@/biz/energy/figures'
import { formatDecimal } from '@/tamsel/api/energy/helpers'
import type { UserInfo } from '@/tamsel/api/member/user'
import { decimalOf } from '@/tamsel/helper/number'
import { iconArt } from './artwork'

export interface Balance {
  label: string
  icon: string
  /** Drawn beside the label. */
  mark?: string
  value: string
  page?: string
}

export const computeFigure = (value: unknown) => compactAmount(ungrouped(value) || 0, 2) ?? '0.00'

/** Six decimals, until it is counted in "万". */
export function formatElectricityAmount(value: unknown) {
  const amount = decimalOf(ungrouped(value) || 0)
  if (!amount) return '0'
  return amount.abs().lt(10_000) ? formatDecimal(amount.toFixed(), 6) : computeFigure(value)
}

export const balancesOf = ({ energyAssets, assetReport }: Partial<UserInfo> = {}): Balance[] => [
  { label: '电力', icon: iconArt('electricity'), value: formatElectricityAmount(energyAssets?.electricityAvailable) },
  {
    label: '算力',
    icon: '/static/compute-account-local/compute-icon.png',
    mark: '/static/compute-account-local/compute-convert.png',
    value: computeFigure(energyAssets?.computeAvailable),
    page: '/pages/activity/compute-transfer',
  },
  {
    label: '储电池',
    icon: iconArt('battery'),
    value: computeFigure(assetReport?.cumulativeEarnedCompute),
    page: '/pages/activity/compute-detail',
  },
]
