import { apiClient, type Id, type PageQuery, type RequestCustom, request } from '@/tamsel/request'
import { LOGIN, NUMBERED, SILENT } from '../options'
import type { Decimal, ListOrPage } from '../values'

// Where one fact can come under several names, they stand together, the preferred one first.

/** Envelope codes that lead somewhere instead of ending in a toast. */
export const FACILITY_REFUSAL = { NOT_ENOUGH_COMPUTE: 1015000000, REALNAME_REQUIRED: 1020001018 } as const

export type FacilityActivationAction =
  | 'ACTIVATE'
  | 'ACQUIRE_INPUT_ASSET'
  | 'COMPLETE_CONDITIONS'
  | 'WAIT_AUTO_ACTIVATION'
  | 'REALNAME_REQUIRED'
  | 'UNAVAILABLE'

export interface FacilityType {
  facilityTypeCode?: string
  typeCode?: string

  facilityTypeName?: string
  facilityName?: string
  typeName?: string
  name?: string
}

export interface FacilityCounts {
  activeCount?: number
  activatedCount?: number

  maxActiveCount?: number
  activationLimit?: number
  maxActivateCount?: number
  maximumActivationCount?: number
}

// What there is to activate

export interface FacilityCondition {
  /** "INCENTIVE_VIDEO_WATCH" counts rewarded videos. */
  conditionType?: string
  metricCode?: string

  currentValue?: number
  requiredValue?: number
}

export interface HomeFacility extends FacilityType, FacilityCounts {
  locked?: boolean
  activationAction?: FacilityActivationAction
  unavailableReasonMessage?: string
  activationConditions?: { items?: FacilityCondition[] }[]
}

export interface FacilityHome {
  summary?: { todayOutput?: Decimal; totalOutput?: Decimal }
  facilities?: HomeFacility[]
}

export interface FacilityRule extends FacilityType, FacilityCounts {
  id?: Id
  ruleId?: Id

  /** "ASSET_INPUT" for a facility that is activated by putting in electricity or compute. */
  activationMode?: string
  inputAssetType?: string
  /** May come with thousands separators. */
  inputAmount?: Decimal
  perSettlementOutput?: Decimal
  totalComputingCapacity?: Decimal
}

/** A caller's options replace the default as a whole, the login check included. */
export const getHome = (custom: Partial<RequestCustom> = LOGIN) =>
  request<FacilityHome>({ url: '/energy/facility/home', method: 'GET', custom })

export const getRuleList = (custom: Partial<RequestCustom> = LOGIN) =>
  request<ListOrPage<FacilityRule>>({ url: '/energy/facility/rule/list', method: 'GET', custom })

// Activating

export interface FacilityConditionCheck {
  /** "ACTIVATED", "PROCESSING", "NO_PENDING", "REALNAME_REQUIRED" and others. */
  status?: string
  activationStatus?: string

  message?: string
}

export const activate = (activation: { facilityTypeCode: string; requestNo: string }) =>
  apiClient.post<FacilityCounts | null>('/energy/facility/activate', activation, NUMBERED)

/** @public */
export const reportVideo = (report: object) => apiClient.post('/energy/facility/condition/video-report', report)

/** A bare text in the answer is the status. */
export const checkConditionActivation = (facility: { facilityTypeCode: string }) =>
  apiClient.post<FacilityConditionCheck | string | null>(
    '/energy/facility/condition-activation/check',
    facility,
    SILENT,
  )

// The member's own facilities

export interface MyFacility extends FacilityType {
  /** "ACTIVE" while it runs. */
  status?: string
  perSettlementOutput?: Decimal
}

interface FacilityOutput {
  totalOutput: Decimal
  dailyEstimatedOutput: Decimal
}

export interface RunningFacility extends FacilityOutput {
  facilityId: Id
  receivedOutput: Decimal
  remainingOutput: Decimal
}

export interface FacilityActivationOrder extends FacilityOutput {
  activationOrderId: Id
  activationStatus: 'PENDING' | 'POSTING'
}

export interface FacilityCandidate extends FacilityOutput {
  ruleVersionId: Id
  canActivate: boolean
  activationAction: FacilityActivationAction
  inputAssetType?: string
}

export interface FacilityRunningList {
  facilityTypeName?: string
  runningFacilities?: RunningFacility[]
  activatingOrders?: FacilityActivationOrder[]
  activationCandidates?: FacilityCandidate[]
}

export const getMyPage = (params: PageQuery & { status?: string }, custom: Partial<RequestCustom> = LOGIN) =>
  request<ListOrPage<MyFacility>>({ url: '/energy/facility/my/page', method: 'GET', params, custom })

export const getRunningList = (query: { facilityTypeCode?: string }) =>
  apiClient.get<FacilityRunningList>('/energy/facility/my/running/list', query)

/** @public */
export const getMyDetail = (id: Id) => apiClient.get<MyFacility>('/energy/facility/my/get', { id })

/** @public */
export const getSettlementPage = (query: PageQuery) => apiClient.get('/energy/facility/settlement/page', query)

/** @public */
export const getSettlementDetail = (id: Id) => apiClient.get('/energy/facility/settlement/get', { id })
