import Big from 'big.js'
import type { EnergyAssetAccount } from '@/tamsel/api/energy/asset'
import type { CollectorLevel, CollectorMembership } from '@/tamsel/api/energy/collector'
import type { Decimal } from '@/tamsel/api/values'
import { decimalOf } from '@/tamsel/helper/number'
import { textOf } from '@/tamsel/helper/text'
import { PLAIN_DECIMAL } from '../transfer/amounts'
import { type CollectorTheme, resolveCollectorTheme } from './theme'

export type ThemedLevel = CollectorLevel & { theme: CollectorTheme }

export type CollectorLevelRelation = 'unavailable' | 'pending' | 'open' | 'current' | 'lower' | 'blocked' | 'upgrade'

export const COLLECTOR_ACTION_LABELS: Partial<Record<CollectorLevelRelation, string>> = {
  open: '立即参与',
  upgrade: '晋级此等级',
  current: '当前等级',
  lower: '已享有更高等级',
  pending: '解冻完成后可参与',
  blocked: '晋级待开放',
}

type Membership = CollectorMembership | null | undefined

/** Whether compute of the member's is frozen, also while it is being released. */
export const holdsPledge = (membership: Membership) => ['ACTIVE', 'UNSTAKING'].includes(membership?.status ?? '')

export function relateCollectorLevel(membership: Membership, level?: CollectorLevel): CollectorLevelRelation {
  if (!level) return 'unavailable'
  if (membership?.status === 'UNSTAKING') return 'pending'
  if (membership?.status !== 'ACTIVE') return 'open'
  const held = resolveCollectorTheme(membership).rank
  const { rank } = resolveCollectorTheme(level)
  if (textOf(level.levelCode) === textOf(membership.levelCode) || (rank > 0 && rank === held)) return 'current'
  if (rank > 0 && rank < held) return 'lower'
  return membership.upgradeAllowed === false ? 'blocked' : 'upgrade'
}

export const isJoinable = (relation: CollectorLevelRelation): relation is 'open' | 'upgrade' =>
  relation === 'open' || relation === 'upgrade'

export const dailyRemainingSlotsOf = (level: CollectorLevel) => decimalOf(level.dailyRemainingSlots)?.toNumber()

export const isFull = (level: CollectorLevel) => dailyRemainingSlotsOf(level) === 0

export const hasLock = (level: CollectorLevel) => Number(level.redeemLockDays) > 0

/** Exact and never below 0: "1000.5" − "200.25" → "800.25". Nothing for an amount with a sign or separators. */
export function subtractDecimalStrings(a: Decimal | null | undefined, b?: Decimal | null) {
  const [whole, part] = [String(a ?? 0), String(b ?? 0)]
  if (!PLAIN_DECIMAL.test(whole) || !PLAIN_DECIMAL.test(part)) return undefined
  return Big(whole).gt(part) ? Big(whole).minus(part).toFixed() : '0'
}

export const availableBalanceOf = (accounts: EnergyAssetAccount[]) =>
  accounts.find(account => account.assetType === 'COMPUTE' && account.balanceBucket === 'AVAILABLE')?.balance ??
  undefined

export type JoinPlan = ReturnType<typeof planJoin>

/** What joining a level takes: an upgrade freezes only the difference. An unknown balance is not enough. */
export function planJoin(level: ThemedLevel, membership: Membership, balance: Decimal | undefined) {
  const relation = relateCollectorLevel(membership, level)
  const pledged = relation === 'upgrade' ? membership?.pledgedAmount : undefined
  const toFreeze = subtractDecimalStrings(level.requiredPledgeAmount, pledged)
  const isAffordable =
    toFreeze !== undefined && balance !== undefined && subtractDecimalStrings(toFreeze, balance) === '0'
  return { level, relation, pledged, toFreeze, balance, isAffordable }
}
