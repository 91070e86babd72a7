/*
 * Opens an attempt at a rewarded video and reads its status, both through `adRequest`. The status
 * call needs the `requestId` that the created attempt answers with.
 */
import { adRequest } from './ad-placement'

export { resolve as resolvePlacement } from './ad-placement'

export interface RewardedAttemptRequest {
  placementCode: string
  sceneCode: string
  moduleAppId: string
  /** The facility whose activation the video pays for. */
  extJson?: { v: 1; facilityTypeCode: string }
}

/**
 * The answer can be null or lack `requestId`, so check both before asking for a status.
 */
export interface RewardedAttemptRecord {
  requestId?: string
  placementCode?: string
  rewardType?: string
  rewardAmount?: number
}

export interface RewardedStatusRecord {
  requestId?: string
  adStatus?: string
  rewardStatus?: string
  /** The status will not change any more. */
  terminal?: boolean
  serverConfirmed?: boolean
  actualRewardAmount?: number
}

export const createAttempt = (data: RewardedAttemptRequest) =>
  adRequest<RewardedAttemptRecord | null>({ url: '/app/rewarded-ad/attempts', method: 'POST', data })

/**
 * Encoding keeps the id one path segment: "a/b" becomes "a%2Fb".
 */
export const getAttemptStatus = (requestId: string) =>
  adRequest<RewardedStatusRecord | null>({ url: `/app/rewarded-ad/attempts/${encodeURIComponent(requestId)}/status` })
