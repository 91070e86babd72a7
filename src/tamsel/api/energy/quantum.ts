import { isRecord } from '@/tamsel/helper/record'
import { apiClient, type Id } from '@/tamsel/request'
import { NUMBERED, SILENT } from '../options'
import type { BackendTime, Decimal } from '../values'

// The page polls every few seconds and has a notice bar of its own, so nothing here covers it or toasts.

export const quantumGet = <Data>(path: string, query?: object, expects?: (data: unknown) => boolean) =>
  apiClient.get<Data>(`/energy/quantum/${path}`, query, { ...SILENT, expects })

const quantumList = <Item>(path: string, query?: object) => quantumGet<Item[]>(path, query, Array.isArray)

/** Every action carries its `requestNo`. */
export const quantumPost = (path: string, body: object) =>
  apiClient.post(`/energy/quantum/${path}`, body, { ...SILENT, ...NUMBERED })

// State

/** The `stateType` of a permanent level's rule; every other value marks a temporary state. */
export const PERMANENT_STATE_TYPE = 0

interface QuantumLevel {
  level: number
  /** What one task consumes. */
  batteryAmount: Decimal
  durationMs: number
  /** What one task yields. */
  outputCompute: Decimal
  /** The fraction taken off transfer fees. */
  feeDiscount: Decimal
}

export interface QuantumLevelState extends QuantumLevel {
  /** Begins with "V" for a temporary state. */
  code: string
}

export interface QuantumLevelRule extends QuantumLevel {
  id: Id
  stateType: number
  /** What the step up from the level below costs. */
  upgradeFragments: Decimal
  /** The compute of fees that the level may save in a day. */
  dailyQuota?: Decimal
  revision: QuantumRevision
}

/** Opaque to the app, which sends it back as it came. */
export type QuantumRevision = number | string

interface QuantumTaskYield {
  id: Id
  /** "SETTLING", "COMPLETED", or another value while it runs. */
  status: string
  batteryAmount: Decimal
  outputCompute: Decimal
}

export interface QuantumTask extends QuantumTaskYield {
  dueAt: BackendTime
  /** The duration before any boost. */
  baseDurationMs: number
}

export interface QuantumBoostBatch {
  expiresAt: BackendTime
  remainingMs: number
}

export interface QuantumSnapshot {
  enabled: boolean
  serverTime: BackendTime

  effectiveState: QuantumLevelState
  /** "TEMPORARY" while the temporary state is the one in effect. */
  effectiveSource: string
  permanentState: QuantumLevelState
  temporaryState: QuantumLevelState | null
  temporaryExpiresAt?: BackendTime

  permanentLevel: number
  nextLevel: QuantumLevelRule | null
  maxLevel: boolean
  canUpgrade: boolean
  fragmentBalance: Decimal

  currentTask: QuantumTask | null
  autoCompute: boolean
  autoRevision: QuantumRevision

  batteryBalance: Decimal
  /** The decimal places allowed in a battery amount. */
  batteryScale: number
  burnMsPerBattery: number
  boostBatches: QuantumBoostBatch[]
  boostTtlMs: number

  /** The level's fee-reduction quota of the day, in compute. */
  dailyLimit: Decimal
  dailyUsed: Decimal
  dailyRemaining: Decimal
  /** The second of the day at which that quota starts afresh. */
  dailyCutoverSecond: number
  /** Fee reduction earned in games. */
  gameQuotaBalance: Decimal
}

/** A game that is closed needs no state; an open one cannot be drawn or played without. */
const isSnapshot = (data: unknown) => isRecord(data) && (!data.enabled || isRecord(data.effectiveState))

export const snapshot = () => quantumGet<QuantumSnapshot>('snapshot', undefined, isSnapshot)

export const rules = () => quantumList<QuantumLevelRule>('rules')

// History

export interface QuantumHistoryQuery {
  limit: number
  /** The last id of the page before; absent for the first page. */
  beforeId?: Id
}

export interface QuantumTaskRecord extends QuantumTaskYield {
  createdAt: BackendTime
  completedAt?: BackendTime
}

export interface QuantumEventDetail {
  /** Of a "BOOST_USE": the time taken off the task. */
  actualMs?: number
  /** Of a burn. */
  batteryAmount?: Decimal
  /** Of a fee reduction. */
  transferOrderId?: Id
  decision?: { discountAmount?: Decimal }
}

export interface QuantumEventRecord {
  id: Id
  eventType: string
  /** The record, or its JSON text. */
  detail?: QuantumEventDetail | string
  createdAt: BackendTime
}

export const tasks = (query: QuantumHistoryQuery) => quantumList<QuantumTaskRecord>('history/tasks', query)

export const events = (query: QuantumHistoryQuery & { category: 'BURN' | 'FEE' }) =>
  quantumList<QuantumEventRecord>('history/events', query)

/** @public */
export const boosts = (query: QuantumHistoryQuery) => quantumGet('history/boosts', query)

// Actions

/** The "expected" fields let the backend refuse an action that was confirmed against a stale snapshot. */
export interface QuantumActionBodies {
  start: { expectedStateCode: string; expectedBatteryAmount: Decimal; expectedDurationMs: number }
  upgrade: { expectedLevel: number; expectedRuleRevision: QuantumRevision }
  auto: { enabled: boolean; expectedRevision: QuantumRevision }
  burn: { amount: string }
  boost: { taskId: Id; requestedMs: number }
}

export type QuantumActionKind = keyof QuantumActionBodies

/** A retry carries the `requestNo` of the first sending. */
export type QuantumActionRequest<Kind extends QuantumActionKind> = QuantumActionBodies[Kind] & { requestNo: string }

export const start = (action: QuantumActionRequest<'start'>) => quantumPost('start', action)

export const upgrade = (action: QuantumActionRequest<'upgrade'>) => quantumPost('upgrade', action)

export const auto = (action: QuantumActionRequest<'auto'>) => quantumPost('auto', action)

export const burn = (action: QuantumActionRequest<'burn'>) => quantumPost('burn', action)

export const boost = (action: QuantumActionRequest<'boost'>) => quantumPost('boost', action)
