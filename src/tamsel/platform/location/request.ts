/*
 * Turns the system's answers about location into an outcome that the caller can branch on, with
 * errors mapped to a status rather than thrown. A permission step, where needed, either ends the
 * request or supplies the precision that goes out with the position.
 */
import { type AuthorizeState, isAndroidHost } from '@/kit/host'
import { getWgs84Location } from '@/kit/host/location'
import { requestAndroidPermissions } from '@/kit/host/permissions'
import { within } from '@/tamsel/helper/async'
import { type LocationFix, normalizeLocationFix } from './fix'

const COARSE = 'android.permission.ACCESS_COARSE_LOCATION'
const FINE = 'android.permission.ACCESS_FINE_LOCATION'

export type LocationPrecision = 'precise' | 'approximate'

/** "denied" is a refusal just now; after "blocked" only the system settings help. */
type Refusal = { status: 'denied' | 'blocked' }

type FixOutcome =
  | { status: 'located'; precision?: LocationPrecision; location: LocationFix }
  | { status: 'timeout' | 'failed' }
  | Refusal

async function requestAndroidLocationPermission(): Promise<
  { status: 'authorized'; precision: LocationPrecision } | Refusal
> {
  try {
    const { granted, deniedAlways } = await requestAndroidPermissions([COARSE, FINE])
    // Fine is tested first, because both permissions may be granted together.
    if (granted.includes(FINE)) return { status: 'authorized', precision: 'precise' }
    if (granted.includes(COARSE)) return { status: 'authorized', precision: 'approximate' }
    // One permission refused for good is enough for "blocked".
    return { status: deniedAlways.length ? 'blocked' : 'denied' }
  } catch {
    return { status: 'denied' }
  }
}

/** Asks the system: for the permission where that is a step of its own, then for one position. */
export async function requestLocationFix(authorization: AuthorizeState, timeoutMs: number): Promise<FixOutcome> {
  // An earlier denial ends here, without asking again.
  if (authorization === 'denied') return { status: 'blocked' }
  // Where nothing is asked, a located outcome has an undefined precision.
  const mustAsk = isAndroidHost() && authorization !== 'authorized'
  const permission = mustAsk ? await requestAndroidLocationPermission() : undefined
  if (permission && permission.status !== 'authorized') return permission

  try {
    // The time limit covers the position alone, not the time the user spends on the permission
    // dialog.
    const raw = await within(timeoutMs, getWgs84Location(), undefined)
    if (!raw) return { status: 'timeout' }
    return { status: 'located', precision: permission?.precision, location: normalizeLocationFix(raw, Date.now()) }
  } catch (error) {
    // Told by the error's text: "No Permission" gives "blocked", while "Invalid location accuracy"
    // from normalizeLocationFix gives "failed".
    return { status: /auth|permission|denied/i.test(String(error)) ? 'blocked' : 'failed' }
  }
}
