/*
 * Checks the path of an ad placement: the query built from a page and the phone, the answer
 * normalized into a usable or disabled placement, and the cache that keeps rewarded ones. A
 * stubbed runtime stands for the phone, and most answers are judged against a fixed `NOW`. The
 * tests share one module-wide cache, so it is emptied before each of them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { buildNativeFeedPlacementRequest, normalizeNativeFeedPlacement } from './native-feed-ad/placement'
import {
  buildRewardedPlacementRequest,
  normalizeRewardedPlacement,
  type RewardedPlacement,
} from './rewarded-ad/placement'
import { placementCache } from './rewarded-ad/placement-cache'

const NOW = Date.parse('2026-06-01T00:00:00Z')
const SCENE = { sceneCode: 'MY_PAGE', moduleAppId: 'main', pageRoute: '/pages/index/user' }
/**
 * A minimal usable answer. The tables override a field or two at a time, so a changed outcome can
 * be traced to those fields.
 */
const VIDEO = { enabled: true, adType: 'REWARDED', placementCode: 'VIDEO' }
const FEED = { ...VIDEO, adType: 'native_feed', position: 'top', bindingToken: 'a'.repeat(16), spacing: 12 }

const answer = (data: unknown) => ({ code: 0, msg: '', data })

/**
 * The name is upper-cased before it is matched, so `android` passes as `ANDROID`.
 */
function runOn(osName: string) {
  vi.stubGlobal('VoltaraRuntime', { getDeviceInfo: () => ({ osName }), getAppInfo: () => ({ appVersionCode: 509 }) })
}

beforeEach(() => {
  runOn('android')
  placementCache.invalidate()
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('a feed query says where the slot is, without the query of its page', () => {
  // The feed builder drops `?id=3`, collapses the double slash and upper-cases the position.
  expect(buildNativeFeedPlacementRequest({ pageRoute: '/pages//notice/detail?id=3', position: 'bottom' })).toEqual({
    appKey: 'ksv-elec',
    platform: 'ANDROID',
    adType: 'NATIVE_FEED',
    sceneCode: 'page_feed',
    environment: 'PRODUCTION',
    versionCode: 509,
    pageRoute: '/pages/notice/detail',
    moduleAppId: 'main',
    position: 'BOTTOM',
    triggerCode: 'PAGE_VIEW',
  })
  expect(buildNativeFeedPlacementRequest({ pageRoute: '/pages/notice/detail', position: 'MIDDLE' })).toBeNull()
})

// Unlike the feed query, a rewarded one is refused when its route carries a query string, as the
// route pattern admits no `?`. A name must also start with a letter, which rules out `1st` and the
// empty text.
test.each([
  { pageRoute: '/pages/index/user?tab=1' },
  { pageRoute: '/other/page' },
  { moduleAppId: '' },
  { sceneCode: '1st' },
])('no rewarded query with %o', fields => expect(buildRewardedPlacementRequest({ ...SCENE, ...fields })).toBeNull())

test('no query on an unknown system, or without a host', () => {
  // Shows that the scene itself is fine, so the nulls below come from the system or the absent
  // host.
  expect(buildRewardedPlacementRequest(SCENE)).not.toBeNull()
  runOn('harmony')
  expect(buildRewardedPlacementRequest(SCENE)).toBeNull()
  vi.unstubAllGlobals()
  expect(buildRewardedPlacementRequest(SCENE)).toBeNull()
})

// An unreadable `expiresAt` becomes 0, which means no expiry, so `soon` leaves the placement
// enabled. A past time disables it, and `enabled` must be the boolean true, not text.
test.each([
  [{ dailyLimit: -1 }, { enabled: true, expiresAt: 0, dailyLimit: 0, fallbackMode: 'BLOCK_AND_TIP' }],
  [{ expiresAt: String(NOW + 1) }, { enabled: true, expiresAt: NOW + 1 }],
  [{ expiresAt: 'soon' }, { enabled: true, expiresAt: 0 }],
  [{ expiresAt: '2026-05-31T00:00:00Z' }, { enabled: false }],
  [
    { enabled: 'true', fallbackMode: 'SKIP' },
    { enabled: false, fallbackMode: 'BLOCK_AND_TIP' },
  ],
  [
    { placementCode: 'video', fallbackMode: 'continue_without_reward' },
    { enabled: false, fallbackMode: 'CONTINUE_WITHOUT_REWARD' },
  ],
  [{ adType: 'NATIVE_FEED' }, { enabled: false }],
])('a rewarded answer with %o', (fields, placement) => {
  expect(normalizeRewardedPlacement(answer({ ...VIDEO, ...fields }), NOW)).toMatchObject(placement)
})

test('a code written as text enables nothing', () => {
  // The round trip through JSON yields an untyped value, which lets a text code past the type of
  // the parameter.
  expect(normalizeRewardedPlacement(JSON.parse(JSON.stringify({ code: '0', data: VIDEO }))).enabled).toBe(false)
})

// A spacing of 201 becomes 0 rather than being clamped. An answer for `BOTTOM` is disabled because
// `TOP` was asked for.
test.each([
  [{}, { enabled: true, position: 'TOP', spacing: 12, styleTemplate: '' }],
  [
    { spacing: 201, sortOrder: 10_001 },
    { enabled: true, spacing: 0, sortOrder: 0 },
  ],
  [{ position: 'BOTTOM' }, { enabled: false, fallbackMode: 'HIDE' }],
  [{ bindingToken: 'short' }, { enabled: false }],
  [{ styleTemplate: '4:3' }, { enabled: false }],
])('a feed answer with %o', (fields, placement) => {
  expect(normalizeNativeFeedPlacement(answer({ ...FEED, ...fields }), 'TOP', NOW)).toMatchObject(placement)
})

const loaderOf = (fields = {}) =>
  vi.fn(async (): Promise<RewardedPlacement> => normalizeRewardedPlacement(answer({ ...VIDEO, ...fields })))

test.each([
  [{}, 300_000],
  [{ expiresAt: NOW + 1000 }, 1000],
])('the cache shares a load and keeps a placement with %o for %i ms', async (fields, lifeMs) => {
  // The clock must stand at `NOW` before the first load, or the lifetimes would be counted from
  // another moment.
  vi.useFakeTimers({ now: NOW })
  const load = loaderOf(fields)
  await Promise.all([placementCache.prepare('a', load), placementCache.prepare('a', load)])
  // One millisecond before the end, a further `prepare` is still served without a second load; the
  // next millisecond ends it.
  vi.advanceTimersByTime(lifeMs - 1)
  await placementCache.prepare('a', load)
  expect(load).toHaveBeenCalledOnce()
  expect(placementCache.get('b')).toBeNull()
  vi.advanceTimersByTime(1)
  expect(placementCache.get('a')).toBeNull()
})

test('the cache keeps neither a disabled placement nor one that was invalidated on its way', async () => {
  await placementCache.prepare('a', loaderOf({ enabled: false }))
  expect(placementCache.get('a')).toBeNull()
  // Deliberately not awaited: the invalidation has to fall between the start of the load and its
  // answer, which must then not be stored.
  const loading = placementCache.prepare('a', loaderOf())
  placementCache.invalidate()
  await loading
  expect(placementCache.get('a')).toBeNull()
})
