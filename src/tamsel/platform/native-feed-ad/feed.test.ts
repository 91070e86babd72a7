import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createFeedAdController, type FeedAdSnapshot } from './controller'
import { feedAdGeometry, measureFeedSlot } from './geometry'
import type { NativeFeedShowRequest } from './host-view'
import { type FeedQuery, normalizeNativeFeedPlacement } from './placement'

const WINDOW = {
  windowWidth: 390,
  windowHeight: 844,
  hostWidth: 390,
  pixelRatio: 3,
  statusBarHeight: 28,
  safeAreaInsets: { top: 0, right: 0, bottom: 34, left: 0 },
}
const QUERY = { sceneCode: 'page_feed', moduleAppId: 'main', pageRoute: '/pages/a/b', position: 'TOP' } as FeedQuery
const FEED = {
  enabled: true,
  adType: 'NATIVE_FEED',
  position: 'TOP',
  placementCode: 'FEED',
  bindingToken: '3f2b8c1e-5a4d-4e6f-9b7a-1c2d3e4f5a6b',
}

const slotAt = (top: number) =>
  measureFeedSlot({ left: 16, top, right: 376, bottom: top + 270, width: 360, height: 270 }, WINDOW, 1)

test.each([
  ['native_4_3', 375, 1, 150, { width: 343, height: 257.25, spacing: 32 }],
  ['NATIVE_4_3', 1200, 1, 8, { width: 720, height: 540, spacing: 8 }],
  ['native_4_3', 432, 0.3, 0, { width: 240, height: 180, spacing: 0 }],
  ['native_4_3', 32, 1, 0, null],
  ['', 375, 1, 0, null],
])('template "%s" in a window of %i at ratio %d', (styleTemplate, width, ratio, spacing, size) => {
  expect(feedAdGeometry({ styleTemplate, spacing }, width, ratio)).toEqual(size)
})

test('a slot is measured only wholly inside the safe area', () => {
  expect([27, 28, 540, 541].map(top => slotAt(top)?.top)).toEqual([undefined, 28, 540, undefined])
})

/** A controller on a host that takes every ad and says only what a test tells it to. */
function setUp(fields = {}, answersAfterMs = 10) {
  const listeners = new Set<(payload: object) => void>()
  const shown: NativeFeedShowRequest[] = []
  const destroyed: string[] = []
  let snapshot: FeedAdSnapshot | undefined

  vi.stubGlobal('VoltaraRuntime', {
    onEvent(_name: string, listener: (payload: object) => void) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    sendEvent(name: string, request: NativeFeedShowRequest, reply: (answer: object) => void) {
      if (name === 'ad.nativeFeed.show') shown.push(request)
      if (name === 'ad.nativeFeed.destroy') destroyed.push(request.viewId)
      setTimeout(reply, answersAfterMs, { success: true })
    },
  })

  const controller = createFeedAdController({
    resolvePlacement: async () =>
      normalizeNativeFeedPlacement({ code: 0, msg: '', data: { ...FEED, ...fields } }, 'TOP'),
    canDraw: () => true,
    waitUntilInSight: async () => slotAt(100),
    shouldReloadFeed: () => true,
    onSnapshot: next => (snapshot = next),
    onStateChange() {},
  })

  return {
    shown,
    destroyed,
    phase: () => snapshot?.phase ?? 'hidden',
    async load(forMs = 10) {
      void controller.load(QUERY)
      await vi.advanceTimersByTimeAsync(forMs)
    },
    tell(state: string, fields = {}) {
      for (const listener of [...listeners]) listener({ ...shown.at(-1), configRevision: 1, state, ...fields })
    },
  }
}

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test.each([
  [['shown', 'closed'], 'EXPIRED', 2],
  [['loaded', 'failed'], '', 2],
  [['shown', 'closed'], 'user_closed', 1],
  [['failed'], '', 1],
])('after %j with code "%s" the slot collapses, and %i ads have been shown', async (states, code, count) => {
  const feed = setUp()
  await feed.load()
  for (const state of states) feed.tell(state, { code })
  expect([feed.phase(), feed.destroyed.length]).toEqual(['hidden', 1])
  await vi.advanceTimersByTimeAsync(499)
  expect(feed.shown).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(feed.shown).toHaveLength(count)
})

test('a host that never loads the ad loses the slot after 10 s; events of other views do not help', async () => {
  const feed = setUp()
  await feed.load()
  feed.tell('shown', { viewId: 'another' })
  feed.tell('shown', { configRevision: -1 })
  await vi.advanceTimersByTimeAsync(9999)
  expect(feed.phase()).toBe('loading')
  await vi.advanceTimersByTimeAsync(1)
  expect([feed.phase(), feed.destroyed.length]).toEqual(['hidden', 1])
})

test('a host that does not even answer loses the slot too, and its late view is destroyed', async () => {
  const feed = setUp({}, 60_000)
  await feed.load(10_000)
  expect(feed.phase()).toBe('hidden')
  await vi.advanceTimersByTimeAsync(50_000)
  expect([feed.phase(), feed.destroyed.length]).toEqual(['hidden', 1])
})

test("an older load's late view is destroyed, and the newer one's early events count", async () => {
  const feed = setUp()
  await feed.load(5)
  await feed.load(0)
  feed.tell('shown')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(feed.phase()).toBe('shown')
  expect(feed.destroyed).toEqual([feed.shown[0]?.viewId])
})

test.each([{ enabled: false }, { bindingToken: 'well-formed-but-no-uuid' }])(
  'with %o the host is not asked and no timer runs',
  async fields => {
    const feed = setUp(fields)
    await feed.load()
    expect([feed.phase(), feed.shown, vi.getTimerCount()]).toEqual(['hidden', [], 0])
  },
)
