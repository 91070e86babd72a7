// Attempts whose outcome is still open. They lie in storage, so that a reward outlives the app being closed.
import { getStorage, removeStorage, setStorage } from '@/kit/storage'
import { isRecord } from '@/tamsel/helper/record'
import { clipText } from '@/tamsel/helper/text'
import { type AdPlace, isAdRequestId } from '../ad-placement'
import { type FallbackMode, fallbackModeOf } from './placement'

const STORAGE_KEY = 'mrw_rewarded_ad_pending_attempt'
const MOST_KEPT = 50

export interface PendingRewardedAttempt extends AdPlace {
  requestId: string
  /** Who watches the video; empty for a visitor. */
  memberId: string
  placementCode: string
  fallbackMode: FallbackMode
}

const cleanRecord = (record: Record<string, unknown>): PendingRewardedAttempt => ({
  requestId: clipText(record.requestId, 64),
  memberId: clipText(record.memberId, 64),
  placementCode: clipText(record.placementCode, 64),
  sceneCode: clipText(record.sceneCode, 64),
  moduleAppId: clipText(record.moduleAppId, 64),
  pageRoute: clipText(record.pageRoute, 200),
  fallbackMode: fallbackModeOf(record.fallbackMode),
})

/** Earlier versions did not store whose an attempt is. It could be collected for somebody else, and is dropped. */
function cleanList(records: unknown[]) {
  const valid = records
    .filter(isRecord)
    .filter(({ memberId }) => memberId !== undefined)
    .map(cleanRecord)
    .filter(({ requestId }) => isAdRequestId(requestId))
  return [...new Map(valid.map(record => [record.requestId, record])).values()].slice(-MOST_KEPT)
}

/** Of every member, oldest first. A single record counts as a list of one. */
export function readPendingRewardedAttempts() {
  try {
    return cleanList([getStorage(STORAGE_KEY)].flat())
  } catch {
    return []
  }
}

/** Full storage costs only the later recovery, never the video that is playing. */
function write(records: PendingRewardedAttempt[]) {
  try {
    if (records.length > 0) setStorage(STORAGE_KEY, records)
    else removeStorage(STORAGE_KEY)
  } catch (error) {
    console.warn('[RewardedAd] pending attempts not stored', error)
  }
}

const allBut = (requestId: string) => readPendingRewardedAttempts().filter(record => record.requestId !== requestId)

export const savePendingRewardedAttempt = (record: PendingRewardedAttempt) =>
  write(cleanList([...allBut(record.requestId), record]))

export const removePendingRewardedAttempt = (requestId: string) => write(allBut(requestId))
