import Big from 'big.js'
import type { NearbyManager } from '@/tamsel/api/energy/store-manager'
import { decimalOf } from '@/tamsel/helper/number'
import type { LocationResult } from '@/tamsel/platform/location'

export type LocationStatus = LocationResult['status'] | 'idle'

export const MATCH_FAILED = '附近店长匹配失败，请稍后重试'

const TIPS: Partial<Record<LocationStatus, string>> = {
  located: '已为您优先匹配最近店长',
  cached: '正使用近期大致位置匹配，并将在定位恢复后刷新',
  denied: '本次定位未更新，定位权限未允许',
  blocked: '本次定位未更新，定位权限已关闭',
  disabled: '系统定位服务已关闭，可前往设置开启',
  timeout: '本次定位未更新，定位超时',
  failed: '本次定位未更新，已使用历史位置',
}

export const hasPosition = (status: LocationStatus) => status === 'located' || status === 'cached'

export const needsSettings = (status: LocationStatus) => ['denied', 'blocked', 'disabled'].includes(status)

export const matchTip = (status: LocationStatus, hasManagers: boolean) =>
  TIPS[status] ?? (hasManagers ? '本次定位未更新，已使用历史位置匹配附近店长' : '授权位置后可按距离匹配店长')

export const noManagersText = (status: LocationStatus) =>
  hasPosition(status) ? '附近暂未匹配到店长' : '暂无可用历史位置，请开启定位后重试'

/** Cut, never rounded: 9.99 → "9.9km", 10.7 → "10km" */
export function formatManagerDistance(distanceKm: NearbyManager['distanceKm']) {
  const distance = decimalOf(distanceKm)
  return distance ? `${distance.round(distance.lt(10) ? 1 : 0, Big.roundDown).toFixed()}km` : '未找到定位'
}
