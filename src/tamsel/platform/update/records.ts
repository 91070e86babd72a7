// What the updater remembers beside its state: installed versions that wait for a restart, the last check, and a "later".
import { getStorage, offerStorage, peekStorage, removeStorage, setStorage } from '@/kit/storage'
import type { UpdateItem } from './items'
import { getUpdateCenterState } from './state'

export interface CheckThrottleRecord {
  checkedAt: number
  baseVersionCode: number
  currentWgtVersionCode: number
}

interface SuggestedUpdateDeferral {
  versionCode: number
  deferredUntil: number
}

const CHECKED_AT_KEY = 'mrw_wgt_checked_at'
const DEFERRAL_KEY = 'mrw_suggested_update_deferred_v1'
const DEFERRAL_MS = 24 * 3600_000

const pendingKey = (packageKey: string) => `mrw_wgt_pending_version_${packageKey}`

/** The version that is installed and runs from the next start on; 0 when there is none. */
export const getPendingVersion = (packageKey: string) => Number(getStorage(pendingKey(packageKey))) || 0
export const setPendingVersion = (packageKey: string, code: number) => setStorage(pendingKey(packageKey), code)
export const dropPendingVersion = (packageKey: string) => removeStorage(pendingKey(packageKey))

export const getLastCheck = () => getStorage<CheckThrottleRecord>(CHECKED_AT_KEY) || undefined
export const setLastCheck = (check: CheckThrottleRecord) => setStorage(CHECKED_AT_KEY, check)

/** Holds for as long as the app runs, also when storage is full. */
let deferral = peekStorage<SuggestedUpdateDeferral>(DEFERRAL_KEY)

/** Puts the first optional item off for a day. False when there is none. */
export function deferSuggestedUpdate(now = Date.now()) {
  const item = getUpdateCenterState().items.find(item => !item.mandatory)
  if (!item) return false
  deferral = { versionCode: item.targetVersionCode, deferredUntil: now + DEFERRAL_MS }
  offerStorage(DEFERRAL_KEY, deferral)
  return true
}

export function isDeferred(item: UpdateItem) {
  if (!deferral || item.mandatory) return false
  return deferral.versionCode === item.targetVersionCode && Date.now() < deferral.deferredUntil
}
