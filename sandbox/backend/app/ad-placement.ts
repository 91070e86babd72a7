/*
 * Decides which ad, if any, the app shows in a place: a rewarded video by scene, a feed ad by page
 * and position. Both maps belong to one world and start from the constants below. The operation
 * reads them and the controls replace their entries. Rewarded attempts look up the same videos
 * through `videoPlacement`, so a control changes both at once. A place without an entry is
 * answered as switched off, not refused.
 */
import { randomUUID } from 'node:crypto'
import type { AdPlacementRecord, AdPosition } from '@/tamsel/api/app/ad-placement'
import { defineArea } from '../core/area'
import { type World, worldState } from '../core/world'

const VIDEO: AdPlacementRecord = {
  enabled: true,
  adType: 'REWARDED',
  placementCode: 'MY_PAGE_VIDEO',
  configRevision: 3,
  minIntervalSeconds: 0,
  dailyLimit: 10,
  expiresAt: 0,
  fallbackMode: 'BLOCK_AND_TIP',
}

const FEED: AdPlacementRecord = {
  enabled: true,
  adType: 'NATIVE_FEED',
  placementCode: 'PAGE_FEED',
  configRevision: 2,
  expiresAt: 0,
  sortOrder: 10,
  spacing: 12,
  styleTemplate: 'native_4_3',
  fallbackMode: 'HIDE',
}

/** Feed ads stand under what people read to its end, never on the way to a purchase. */
const PAGES_WITH_FEED = ['/pages/notice/detail', '/pages/order/express/log', '/pages/workbench/feed-ad']

/**
 * A missing part becomes the word "undefined" in the key, which matches none of the seeded feeds.
 */
const feedKey = (pageRoute?: string, position?: string) => `${pageRoute} ${position}`

const placements = worldState(() => ({
  videosByScene: new Map<string | undefined, AdPlacementRecord>([['MY_PAGE', VIDEO]]),
  feeds: new Map(PAGES_WITH_FEED.map(pageRoute => [feedKey(pageRoute, 'BOTTOM'), FEED])),
}))

export const videoPlacement = (world: World, sceneCode?: string) => placements(world).videosByScene.get(sceneCode)

export default defineArea({
  operations: {
    'GET /app/ad-placement/resolve'({ world, query: { adType, sceneCode, pageRoute, position } }): AdPlacementRecord {
      if (adType === 'REWARDED') return videoPlacement(world, sceneCode) ?? { enabled: false }
      const feed = placements(world).feeds.get(feedKey(pageRoute, position))
      // Each answer gets a new token, unless the placement was given one of its own.
      return feed ? { bindingToken: randomUUID(), ...feed, position } : { enabled: false, fallbackMode: 'HIDE' }
    },
  },

  // Both switch a placement on; any field of the answer may be given too, such as `enabled: false`.
  controls: {
    setVideoPlacement(world, { sceneCode = 'MY_PAGE', ...fields }: AdPlacementRecord & { sceneCode?: string }) {
      // Starts from the constant, not from the present entry, so fields set by an earlier call are
      // lost.
      placements(world).videosByScene.set(sceneCode, { ...VIDEO, ...fields })
    },

    setFeedPlacement(world, { pageRoute, ...fields }: AdPlacementRecord & { pageRoute: string; position: AdPosition }) {
      placements(world).feeds.set(feedKey(pageRoute, fields.position), { ...FEED, ...fields })
    },
  },
})
