// What is remembered between requests: the user's answer, and a coarse copy of the last position.
import { getStorage, setStorage } from '@/kit/storage'
import { COORDINATE_SYSTEM_GCJ02, type LocationFix } from './fix'

const CONSENT_KEY = 'foreground-location-consent-v1'
const CACHE_KEY = 'foreground-location-cache-v1'

const REFUSAL_LASTS_MS = 7 * 24 * 3_600_000
const CACHE_LASTS_MS = 30 * 60_000
/** Three decimals of a degree are about this many metres. */
const COARSE_ACCURACY_M = 100
/**
 * Checked on reading, not on writing: a fix of 600 metres is stored but not handed out.
 */
const WORST_CACHED_ACCURACY_M = 500

export interface LocationConsent {
  purposeAccepted?: boolean
  permissionStatus?: 'authorized' | 'not-determined' | 'disabled' | 'blocked' | 'denied'
  updatedAt?: number
  purposeDeclinedAt?: number
}

interface CachedFix extends LocationFix {
  cachedAt: number
  expiresAt: number
}

// A position is worth giving even when storage is blocked or full.
function recall<Value>(key: string) {
  try {
    // An empty stored value counts as nothing remembered.
    return getStorage<Value>(key) || undefined
  } catch {
    return undefined
  }
}

/**
 * A failed write is only logged, so the caller can still return its position.
 */
function remember(key: string, value: object) {
  try {
    setStorage(key, value)
  } catch (error) {
    console.warn('[Location] STORAGE_FAILED', error)
  }
}

export const readLocationConsent = () => recall<LocationConsent>(CONSENT_KEY) ?? {}

/**
 * Replaces the whole record, which also erases purposeDeclinedAt and so ends an earlier refusal.
 * The purpose counts as accepted even with "denied" or "blocked", since those are answers about
 * the system permission.
 */
export const recordLocationConsent = (permissionStatus: LocationConsent['permissionStatus']) =>
  remember(CONSENT_KEY, { purposeAccepted: true, permissionStatus, updatedAt: Date.now() })

/**
 * Keeps the last permissionStatus and its updatedAt, since the user declined the purpose and the
 * system was not asked.
 */
export const recordLocationRefusal = () =>
  remember(CONSENT_KEY, { ...readLocationConsent(), purposeAccepted: false, purposeDeclinedAt: Date.now() })

/**
 * Without a refusal time the answer is false, and at exactly seven days the refusal has lapsed.
 */
export const locationPurposeDeclinedRecently = ({ purposeDeclinedAt }: LocationConsent) =>
  !!purposeDeclinedAt && Date.now() - purposeDeclinedAt < REFUSAL_LASTS_MS

const threeDecimals = (degrees: number) => Number(degrees.toFixed(3))

/**
 * A fix at 30.27642 with an accuracy of 30.126 is kept as 30.276 with 100, so the stored accuracy
 * does not claim more than the rounding allows.
 */
const coarsenLocationForCache = (fix: LocationFix, now: number): CachedFix => ({
  ...fix,
  latitude: threeDecimals(fix.latitude),
  longitude: threeDecimals(fix.longitude),
  accuracy: Math.max(COARSE_ACCURACY_M, Math.ceil(fix.accuracy)),
  cachedAt: now,
  expiresAt: now + CACHE_LASTS_MS,
})

export const cacheLocation = (fix: LocationFix) => remember(CACHE_KEY, coarsenLocationForCache(fix, Date.now()))

/**
 * Stored data may have any shape. Number.isFinite refuses numbers kept as text, and a missing
 * expiresAt fails the comparison.
 */
const isLocationCacheValid = ({ latitude, longitude, accuracy, cachedAt, expiresAt }: CachedFix) =>
  [latitude, longitude, accuracy, cachedAt].every(Number.isFinite) &&
  accuracy >= 0 &&
  accuracy <= WORST_CACHED_ACCURACY_M &&
  expiresAt > Date.now()

export function readCachedLocation(): LocationFix | undefined {
  const cached = recall<CachedFix>(CACHE_KEY)
  if (!cached || !isLocationCacheValid(cached)) return undefined
  // A copy without locatedAt falls back to the time it was cached. An unreadable time makes the
  // copy unusable, because toISOString would throw on it.
  const locatedAt = new Date(cached.locatedAt || cached.cachedAt)
  if (Number.isNaN(locatedAt.getTime())) return undefined
  return { ...cached, coordinateSystem: COORDINATE_SYSTEM_GCJ02, locatedAt: locatedAt.toISOString() }
}
