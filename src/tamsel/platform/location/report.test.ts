import { expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { getStorage, setStorage } from '@/kit/storage'
import type { LocationFix } from './fix'
import { shouldReportLocation } from './report'

const backend = useStandIn()

const PATH = '/app/device/report-location'
const KEY = 'device-location-report-snapshot-v1'
/**
 * One degree of latitude on the sphere that the distance formula assumes: π × 12,742,000 / 360 is
 * about 111,195 metres.
 */
const METRE_IN_DEGREES = 1 / 111_195

/**
 * The loose type of the fields lets a test put in values that LocationFix forbids.
 */
const fix = (fields: object = {}): LocationFix => ({
  latitude: 30.276421234,
  longitude: 120.150387,
  accuracy: 30.126,
  coordinateSystem: 'gcj02',
  locatedAt: '2026-03-01T08:00:00+08:00',
  ...fields,
})

/** The module as a new start of the app finds it, on the request layer that the test has set up. */
async function start() {
  // The request layer is fetched before the reset and put back after it. Otherwise the new report
  // module would get a fresh copy of it, without the session the test signed in.
  const request = await import('@/tamsel/request')
  vi.resetModules()
  vi.doMock('@/tamsel/request', () => request)
  return import('./report')
}

// The first row moves too little, the second comes too early, and the third passes both limits of
// 15 minutes and 200 metres.
test.each([
  [20, 150, false],
  [10, 5000, false],
  [15, 201, true],
])('%i minutes later and %i metres away', (minutes, metres, isDue) => {
  const last = { latitude: 30, longitude: 120, reportedAt: 0 }
  const position = { latitude: 30 + metres * METRE_IN_DEGREES, longitude: 120 }
  expect(shouldReportLocation(last, position, minutes * 60_000)).toBe(isDue)
})

test('one place is reported once, across a restart too, unless forced', async () => {
  await backend.signIn()
  // A latitude that is no number voids the whole snapshot, so its recent time does not hold the
  // report back.
  setStorage(KEY, { latitude: 'north', longitude: 120.15, reportedAt: Date.now() })
  expect(await (await start()).reportAuthorizedLocation(fix())).toEqual({ status: 'reported' })
  expect(await backend.calls(PATH)).toMatchObject([
    { body: { latitude: 30.2764212, accuracy: 30.13, locatedAt: '2026-03-01T00:00:00.000Z' } },
  ])
  expect(getStorage(KEY)).toMatchObject({ latitude: 30.276, longitude: 120.15 })

  // The new start finds the snapshot saved by the first report and skips the same place.
  const { reportAuthorizedLocation } = await start()
  expect(await reportAuthorizedLocation(fix())).toEqual({ status: 'skipped' })
  expect(await reportAuthorizedLocation(fix({ accuracy: 1000 }), { force: true })).toEqual({ status: 'reported' })
})

// 1000.004 would round to a valid 1000, but the range is checked first.
test.each([{ accuracy: 1000.004 }, { coordinateSystem: 'wgs84' }, { latitude: null }, { locatedAt: 'soon' }])(
  'a fix with %o is not sent',
  async fields => {
    await backend.signIn()
    expect(await (await start()).reportAuthorizedLocation(fix(fields))).toEqual({ status: 'failed' })
    expect(await backend.calls(PATH)).toEqual([])
  },
)

test('a visitor is never reported, and a failed report closes no gate', async () => {
  const { reportAuthorizedLocation, reportLatestSessionLocation } = await start()
  // Force does not replace a session, yet the skipped fix is kept for reportLatestSessionLocation
  // below.
  expect(await reportAuthorizedLocation(fix(), { force: true })).toEqual({ status: 'skipped' })
  await backend.signIn()
  await backend.fail(PATH, { answer: { code: 400, msg: '', data: null } })
  expect(await reportLatestSessionLocation()).toEqual({ status: 'failed' })
  // The failure left no snapshot, so the retry needs no force.
  expect(await reportLatestSessionLocation()).toEqual({ status: 'reported' })
})
