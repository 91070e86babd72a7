import { currentPage } from '@/kit/pages'
import type { AdPlacementQuery } from '@/tamsel/api/app/ad-placement'
import { resolvePlacement } from '@/tamsel/api/app/rewarded-ad'
import { clipText } from '@/tamsel/helper/text'
import type { Answer } from '@/tamsel/request/types'
import { buildPlacementQuery, type EnabledPlacement, placementFields, readEnabledPlacement } from '../ad-placement'
import { callHost } from '../native-host/call'
import { placementCache } from './placement-cache'
import { ensureRewardedStateListener } from './player-state'

export interface RewardedScene {
  sceneCode: string
  moduleAppId: string
  /** The uppermost page when absent. */
  pageRoute?: string
  /** `{ v: 1, facilityTypeCode }`: the facility whose activation the video pays for. */
  extJson?: object | null
}

/** What the caller does without a reward: stop and say so, or go on. */
export type FallbackMode = 'BLOCK_AND_TIP' | 'CONTINUE_WITHOUT_REWARD'

export type RewardedPlacement = (EnabledPlacement | { enabled: false }) & { fallbackMode: FallbackMode }

const NO_PLACEMENT: RewardedPlacement = { enabled: false, fallbackMode: 'BLOCK_AND_TIP' }

export const buildRewardedPlacementRequest = (scene: RewardedScene) =>
  buildPlacementQuery('REWARDED', { ...scene, pageRoute: scene.pageRoute || (currentPage()?.path ?? '') })

export const rewardedContextKey = (query: AdPlacementQuery) =>
  [query.appKey, query.platform, query.sceneCode, query.versionCode, query.pageRoute, query.moduleAppId].join('|')

export const fallbackModeOf = (value: unknown): FallbackMode =>
  clipText(value, 40).toUpperCase() === 'CONTINUE_WITHOUT_REWARD' ? 'CONTINUE_WITHOUT_REWARD' : 'BLOCK_AND_TIP'

export function normalizeRewardedPlacement(answer: Answer, now = Date.now()): RewardedPlacement {
  const fields = placementFields(answer)
  const placement = readEnabledPlacement(fields, 'REWARDED', now) ?? { enabled: false }
  return { ...placement, fallbackMode: fallbackModeOf(fields.fallbackMode) }
}

const askBackend = async (query: AdPlacementQuery) => normalizeRewardedPlacement(await resolvePlacement(query))

export const cachedRewardedPlacement = (query: AdPlacementQuery) =>
  placementCache.prepare(rewardedContextKey(query), () => askBackend(query))

/** For deciding whether to offer a video at all. It asks afresh and never rejects. */
export async function loadRewardedPlacement(scene: RewardedScene) {
  const query = buildRewardedPlacementRequest(scene)
  if (!query) return NO_PLACEMENT
  return askBackend(query).catch(error => {
    console.warn('[RewardedAd] placement resolve failed', error)
    return NO_PLACEMENT
  })
}

/** For a panel that opens: the host preloads a video, and the placement is kept until `placementCache.invalidate()`. */
export async function prepareRewardedPlacement(scene: RewardedScene) {
  const query = buildRewardedPlacementRequest(scene)
  if (!query) return NO_PLACEMENT
  ensureRewardedStateListener()
  void callHost('prepareRewardedAd', {})
  return cachedRewardedPlacement(query)
}
