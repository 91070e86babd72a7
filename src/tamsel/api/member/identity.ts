/*
 * Fetches, in one call, the member's current and next identity, the conditions for the next one,
 * facility counts and subsidy rates. Every top-level field of the answer may be absent and some
 * may be null, so readers must expect gaps.
 */
import { LOGIN } from '@/tamsel/api/options'
import { type Id, request } from '@/tamsel/request'
import type { RequestCustom } from '@/tamsel/request/types'

interface FacilityType {
  facilityTypeCode: string
  facilityTypeName?: string
}

export interface IdentityCondition extends FacilityType {
  conditionId: Id
  metricScope?: string
  actualCount?: number
  requiredCount?: number
}

export interface FacilityDistribution extends FacilityType {
  selfActiveCount?: number
  directChildManagedActiveCount?: number
}

export interface SubsidyRate {
  configured?: boolean
  /** A fraction: 0.05 is 5 %. */
  subsidyRate?: number | string
}

export interface SubsidyScene {
  currentIdentityRate?: SubsidyRate | null
  nextIdentityRate?: SubsidyRate | null
}

/** Where the member stands in the energy activity, and what the next identity asks for. */
export interface IdentityChallenge {
  currentIdentity?: { identityName?: string } | null
  nextIdentity?: { identityName?: string } | null
  nextRule?: { conditionLogic?: 'ANY' | 'ALL'; conditions?: IdentityCondition[] } | null
  facilityDistributions?: FacilityDistribution[]
  subsidyScenes?: SubsidyScene[]
}

/**
 * A passed `custom` replaces `LOGIN` instead of being merged with it: `{ showLoading: false }`
 * alone drops `auth: true`, so pass `LOGIN_NO_LOADING` for that.
 */
export const getChallenge = (custom: Partial<RequestCustom> = LOGIN) =>
  request<IdentityChallenge>({ url: '/member/identity/challenge', custom })
