// Tells the backend where a member was located, which it needs for answers such as the nearby store managers.
import { offerStorage, peekStorage } from '@/kit/storage'
import { type LocationReportPayload, reportLocation } from '@/tamsel/api/app/device'
import { decimalOf } from '@/tamsel/helper/number'
import { fieldsOf } from '@/tamsel/helper/record'
import { getAccessToken, succeeds } from '@/tamsel/request'
import { COORDINATE_SYSTEM_GCJ02, type LocationFix, WORST_ACCURACY_M } from './fix'

const SNAPSHOT_KEY = 'device-location-report-snapshot-v1'
const LEAST_PAUSE_MS = 15 * 60_000
const LEAST_MOVE_M = 200
const EARTH_DIAMETER_M = 12_742_000

type Position = Pick<LocationFix, 'latitude' | 'longitude'>

/** The last accepted report, to about 110 metres. */
export type LocationReportSnapshot = Position & { reportedAt: number }

type ReportResult = { status: 'reported' | 'skipped' | 'failed' }

const numberOf = (value: unknown) => decimalOf(value)?.toNumber() ?? Number.NaN
const rounded = (value: number, decimals: number) => Number(value.toFixed(decimals))
const radians = (degrees: number) => (degrees * Math.PI) / 180

function readSnapshot() {
  const { latitude, longitude, reportedAt } = fieldsOf(peekStorage(SNAPSHOT_KEY))
  const stored = { latitude: numberOf(latitude), longitude: numberOf(longitude), reportedAt: numberOf(reportedAt) }
  return Object.values(stored).every(Number.isFinite) ? stored : undefined
}

let snapshot: LocationReportSnapshot | undefined = readSnapshot()
let latestFix: LocationFix | undefined

/** The range is checked before rounding: an accuracy of 1000.004 is refused. */
function inRange(value: unknown, least: number, most: number, decimals: number) {
  const number = numberOf(value)
  if (!(least <= number && number <= most)) throw new TypeError('Invalid location report payload')
  return rounded(number, decimals)
}

function reportOf({ latitude, longitude, accuracy, coordinateSystem, locatedAt }: LocationFix): LocationReportPayload {
  const time = new Date(locatedAt ?? Number.NaN)
  if (coordinateSystem !== COORDINATE_SYSTEM_GCJ02 || Number.isNaN(time.getTime()))
    throw new TypeError('Invalid location report payload')
  return {
    latitude: inRange(latitude, -90, 90, 7),
    longitude: inRange(longitude, -180, 180, 7),
    accuracy: inRange(accuracy, 0, WORST_ACCURACY_M, 2),
    coordinateSystem,
    locatedAt: time.toISOString(),
  }
}

function metresBetween(one: Position, other: Position) {
  const haversineOf = (side: keyof Position) => Math.sin(radians(other[side] - one[side]) / 2) ** 2
  const narrowing = Math.cos(radians(one.latitude)) * Math.cos(radians(other.latitude))
  return EARTH_DIAMETER_M * Math.asin(Math.sqrt(haversineOf('latitude') + narrowing * haversineOf('longitude')))
}

/** It takes both time and a move, so a member who stays in one place is reported once. */
export const shouldReportLocation = (last: LocationReportSnapshot | undefined, position: Position, now: number) =>
  !last || (now - last.reportedAt >= LEAST_PAUSE_MS && metresBetween(last, position) >= LEAST_MOVE_M)

/** Shows nothing and never rejects. `force` passes the gate of time and distance, but not the need for a session. */
export async function reportAuthorizedLocation(fix: LocationFix, { force = false } = {}): Promise<ReportResult> {
  latestFix = fix
  if (!getAccessToken()) return { status: 'skipped' }
  try {
    const payload = reportOf(fix)
    if (!force && !shouldReportLocation(snapshot, payload, Date.now())) return { status: 'skipped' }
    if (!(await succeeds(reportLocation(payload)))) return { status: 'failed' }

    const { latitude, longitude } = payload
    snapshot = { latitude: rounded(latitude, 3), longitude: rounded(longitude, 3), reportedAt: Date.now() }
    offerStorage(SNAPSHOT_KEY, snapshot)
    return { status: 'reported' }
  } catch (error) {
    console.warn('[LocationReport]', error)
    return { status: 'failed' }
  }
}

/**
 * Offers the last fix of this run again, such as one that was skipped because nobody was signed in.
 * @public
 */
export const reportLatestSessionLocation = async (options?: { force?: boolean }): Promise<ReportResult> =>
  latestFix ? reportAuthorizedLocation(latestFix, options) : { status: 'skipped' }
