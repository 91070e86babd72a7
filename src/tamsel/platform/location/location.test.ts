/*
 * Runs locateForeground against a simulated phone whose permissions, position and scripted answers
 * each test sets. The clock is fake, so time limits pass at once. By default the system permission
 * is already given, which spares most tests the consent dialog.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { locateForeground } from '.'
import { normalizeLocationFix, wgs84ToGcj02 } from './fix'
import { readLocationConsent, recordLocationRefusal } from './memory'

const phone = useSimulatedPhone()
const COARSE = 'android.permission.ACCESS_COARSE_LOCATION'
const FOUND = { ok: true, location: { latitude: 30, longitude: 120, accuracy: 30 } }

beforeEach(() => {
  vi.useFakeTimers()
  phone.set('permissions', { locationAuthorized: 'authorized' })
})
afterEach(() => vi.useRealTimers())

/**
 * The request must start before the timers run, and be awaited after them: awaited first, a silent
 * phone would never reach its time limit.
 */
async function locate(options?: Parameters<typeof locateForeground>[0]) {
  const result = locateForeground(options)
  await vi.runAllTimersAsync()
  return result
}

it('shifts positions inside China only', () => {
  expect(wgs84ToGcj02(48.86, 2.35)).toEqual({ latitude: 48.86, longitude: 2.35 })
  // Beijing moves by about 0.0014 degrees north and 0.0062 east, while Paris above stays put.
  expect(wgs84ToGcj02(39.915, 116.404)).toEqual({
    latitude: expect.closeTo(39.9164, 4),
    longitude: expect.closeTo(116.41024, 4),
  })
  expect(() => wgs84ToGcj02(Number.NaN, 1)).toThrow('Invalid location coordinates')
})

it('takes place names from the fix or its address', () => {
  // The text "[]" and the empty array both count as no name. The city then comes from the address,
  // and toStrictEqual insists that no province key is left.
  const fix = normalizeLocationFix({ ...FOUND.location, city: '[]', province: [], address: { city: '杭州市' } }, 0)
  expect(fix).toStrictEqual({
    ...FOUND.location,
    city: '杭州市',
    coordinateSystem: 'gcj02',
    locatedAt: '1970-01-01T00:00:00.000Z',
  })
})

// The status "authorized" is recorded before the position is requested, so it remains after
// "failed" and "timeout". An accuracy of exactly 1000 is still accepted.
it.each([
  ['locationEnabled', false, 'disabled', 'disabled'],
  ['permissions', { locationAuthorized: 'denied' }, 'blocked', 'blocked'],
  ['position', { accuracy: 1000 }, 'located', 'authorized'],
  ['position', { accuracy: 1200 }, 'failed', 'authorized'],
  ['script:getLocation', { silent: true }, 'timeout', 'authorized'],
  ['script:getLocation', { answer: { ok: false, message: 'No Permission' } }, 'blocked', 'blocked'],
])('%s = %j gives "%s"', async (name, value, status, recorded) => {
  phone.set(name, value)
  expect((await locate({ explainPurpose: false })).status).toBe(status)
  expect(readLocationConsent().permissionStatus).toBe(recorded)
})

it.each([
  [
    { granted: [COARSE], deniedAlways: [] },
    { status: 'located', precision: 'approximate' },
  ],
  [{ granted: [], deniedAlways: [] }, { status: 'denied' }],
  [{ granted: [], deniedAlways: [COARSE] }, { status: 'blocked' }],
])('reads the Android answer %j, also after a recent refusal when told not to explain', async (answer, result) => {
  recordLocationRefusal()
  // With no recorded permission the Android request is made; the refusal above is passed over
  // because explainPurpose is false.
  phone.set('permissions', {})
  phone.script('requestPermissions', { answer })
  phone.script('getLocation', { answer: FOUND })
  expect(await locate({ explainPurpose: false })).toMatchObject(result)
})

it('honours a refusal once more after the permission was given in the settings', async () => {
  recordLocationRefusal()
  // The first call records "authorized", which wipes the refusal, but still decides by the consent
  // it read before that. The second call finds no refusal left.
  expect([(await locate()).status, (await locate()).status]).toEqual(['cancelled', 'located'])
})

it('hands the coarse copy along when a fresh request fails, unless it is blocked', async () => {
  await locate()
  phone.script('getLocation', { silent: true })
  // The copy has three decimals, and its accuracy is raised to 100.
  expect(await locate({ preferCached: false })).toMatchObject({
    status: 'timeout',
    fallbackLocation: { latitude: 30.274, longitude: 120.155, accuracy: 100, city: '杭州市' },
  })
  phone.set('permissions', { locationAuthorized: 'denied' })
  expect(await locate({ preferCached: false })).toEqual({ status: 'blocked' })
})

it('asks once for callers that come together, and does not reuse a rough position', async () => {
  phone.set('position', { accuracy: 600 })
  // The second caller gets the first one's result, and its own purpose is not used.
  await Promise.all([locate(), locate({ purpose: 'movie-city' })])
  expect(phone.calls('getLocation')).toHaveLength(1)
  // 600 metres will do for a fresh fix but exceeds the cache's limit of 500, so the position is
  // requested again.
  expect((await locate()).status).toBe('located')
})
