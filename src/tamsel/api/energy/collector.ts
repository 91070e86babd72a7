import { apiClient, type Id, type PageQuery, type PageResult } from '@/tamsel/request'
import { NUMBERED } from '../options'
import type { BackendTime, Decimal } from '../values'

interface CollectorLevelName {
  levelCode?: string | number
  levelName?: string
}

/** What a level grants. The rates are fractions. */
interface CollectorRights extends CollectorLevelName {
  subsidyRate?: Decimal | null
  receiverIncomeRate?: Decimal | null
  dailyTransferQuota?: Decimal | null
}

export interface CollectorLevel extends CollectorRights {
  /** The level's version, sent back as `targetLevelVersionId`. */
  id: Id
  /** The compute that stays frozen while the level is held. */
  requiredPledgeAmount: Decimal
  redeemLockDays?: number
  /** Places left today; without a value there is no limit. */
  dailyRemainingSlots?: number | string | null
}

export interface CollectorMembership extends CollectorRights {
  /** "ACTIVE", or "UNSTAKING" while the frozen compute is released; anything else means the member has left. */
  status: string
  pledgedAmount?: Decimal
  upgradeAllowed?: boolean
  upgradeBlockedReason?: string
  dailyUsedQuota?: Decimal
  dailyRemainingQuota?: Decimal
  totalSubsidyIncome?: Decimal
  /** Another name of `totalSubsidyIncome`. */
  cumulativeSubsidy?: Decimal
  /** Whether the member may apply to leave now. */
  redeemable?: boolean
  redeemableAt?: BackendTime
  remainingRedeemSeconds?: number | null
  scheduledReleaseTime?: BackendTime
  releaseTime?: BackendTime
}

export interface CollectorContacts {
  wechat?: string
  wechatAccount?: string
  qq?: string
  qqAccount?: string
}

export interface CollectorPlazaEntry extends CollectorLevelName, CollectorContacts {
  userId?: Id
  memberId?: Id
  memberDisplayId?: Id
  nickname?: string
  totalComputeAmount?: Decimal
  collectedComputeAmount?: Decimal
  releasedComputeAmount?: Decimal

  avatar?: string
  avatarUrl?: string
  headImage?: string
  headImg?: string

  /** Where the contacts stand when the entry itself has none. */
  member?: CollectorContacts
  user?: CollectorContacts

  /** Any of these marks the viewer's own entry. */
  isSelf?: boolean
  self?: boolean
  currentUser?: boolean
}

export type CollectorPlazaPage = Partial<PageResult<CollectorPlazaEntry>> & { records?: CollectorPlazaEntry[] }

export interface CollectorJoin {
  targetLevelVersionId: Id
  idempotencyKey: string
}

export const getLevelList = () => apiClient.get<CollectorLevel[]>('/energy/collector/level/list')

export const getPlazaPage = (query: PageQuery) =>
  apiClient.get<CollectorPlazaPage>('/energy/collector/plaza/page', query)

export const getMy = () => apiClient.get<CollectorMembership | null>('/energy/collector/my')

export const open = (join: CollectorJoin) => apiClient.post('/energy/collector/open', join, NUMBERED)

export const upgrade = (join: CollectorJoin) => apiClient.put('/energy/collector/upgrade', join, NUMBERED)

export const cancel = (exit: { idempotencyKey: string }) => apiClient.put('/energy/collector/cancel', exit, NUMBERED)

/** @public */
export const getPledgeOrderPage = (query: PageQuery) => apiClient.get('/energy/collector/pledge-order/page', query)

/** @public */
export const getIncomePage = (query: PageQuery) => apiClient.get('/energy/collector/income/page', query)
