// The host plays a rewarded video, but the backend decides the reward. A run goes:
// placement → attempt (stored as pending) → the host's player → the host's answer → the backend's status.
import { textOf } from '@/tamsel/helper/text'
import { sessionKeeper } from '@/tamsel/request/keeper'
import { openRewardedAttempt, type RewardedAttempt } from './attempt'
import { interpretNativeRewardedResult } from './native-result'
import { failure, isConfirmedReward, type RewardedAdResult } from './outcome'
import { readPendingRewardedAttempts, removePendingRewardedAttempt, savePendingRewardedAttempt } from './pending'
import {
  buildRewardedPlacementRequest,
  cachedRewardedPlacement,
  type FallbackMode,
  type RewardedScene,
} from './placement'
import { invokeNativeRewardedAd, type RewardedRunOptions } from './player'
import { type PollOptions, pollRewardedAttempt } from './status'

/**
 * The attempts that a run or a recovery is following right now. Returning from a video shows the page again, and the
 * page then recovers: without this, both would report the same reward.
 */
const followed = new Set<string>()

function follow<Result>(requestId: string, work: () => Promise<Result>) {
  followed.add(requestId)
  return work().finally(() => followed.delete(requestId))
}

/** Empty for a visitor. */
const presentMemberId = () => textOf(sessionKeeper().memberId())

async function confirm(requestId: string, options?: PollOptions) {
  const status = await pollRewardedAttempt(requestId, options)
  if (status.terminal) removePendingRewardedAttempt(requestId)
  return status
}

async function runRewardedAttempt(attempt: RewardedAttempt, sceneCode: string, options: RewardedRunOptions) {
  const { requestId, placementCode } = attempt
  let hasCompleted = false
  const answer = await invokeNativeRewardedAd(
    { requestId, placementCode, sceneCode },
    {
      ...options,
      onState(event) {
        hasCompleted ||= event.state === 'completed'
        options.onState?.(event)
      },
    },
  )

  const claim = { ...interpretNativeRewardedResult(answer, requestId), ...attempt }
  const mayBeRewarded = hasCompleted || claim.rewarded || claim.code === 'SERVER_CONFIRM_FAILED'
  if (mayBeRewarded) return { ...claim, ...(await confirm(requestId)) }
  removePendingRewardedAttempt(requestId)
  return claim
}

/** While a reward may still come, nobody is told to go on without it. */
const withFallback = (result: RewardedAdResult, fallbackMode: FallbackMode): RewardedAdResult => ({
  ...result,
  fallbackMode,
  continueWithoutReward: fallbackMode === 'CONTINUE_WITHOUT_REWARD' && !result.rewarded && result.terminal !== false,
})

/** Plays one video. It rejects only while there is no attempt yet; judge its result by `isConfirmedReward`. */
export async function runRewardedAd(scene: RewardedScene, options: RewardedRunOptions = {}) {
  const query = buildRewardedPlacementRequest(scene)
  if (!query) return withFallback({ ...failure('UNSUPPORTED_PLATFORM'), requestId: '' }, 'BLOCK_AND_TIP')

  const placement = await cachedRewardedPlacement(query)
  const { fallbackMode } = placement
  if (!placement.enabled) return withFallback({ ...failure('PLACEMENT_UNAVAILABLE'), requestId: '' }, fallbackMode)

  const memberId = presentMemberId()
  const attempt = await openRewardedAttempt(placement.placementCode, scene)
  // The user has left meanwhile: no video may jump at them on another page, and there is no reward to wait for.
  if (options.cancellation?.isCancelled()) return withFallback({ ...failure('CANCELLED'), ...attempt }, 'BLOCK_AND_TIP')

  savePendingRewardedAttempt({ ...query, ...attempt, memberId, fallbackMode })
  const result = await follow(attempt.requestId, () => runRewardedAttempt(attempt, query.sceneCode, options))
  return withFallback(result, fallbackMode)
}

const isUnattended = (requestId: string) =>
  !followed.has(requestId) && readPendingRewardedAttempts().some(record => record.requestId === requestId)

/**
 * Finishes the open attempts that the present member has made on this page: gives the first confirmed reward, else the
 * last one still open, else null.
 */
export async function recoverRewardedAttempts(
  scene: RewardedScene,
  { maxAttempts = 3, intervalMs = 1000 }: PollOptions = {},
) {
  const query = buildRewardedPlacementRequest(scene)
  if (!query) return null
  const owner = presentMemberId()
  const records = readPendingRewardedAttempts().filter(
    ({ memberId, sceneCode, moduleAppId, pageRoute }) =>
      memberId === owner &&
      sceneCode === query.sceneCode &&
      moduleAppId === query.moduleAppId &&
      pageRoute === query.pageRoute,
  )

  let stillOpen: RewardedAdResult | null = null
  for (const record of records) {
    const { requestId } = record
    if (!isUnattended(requestId)) continue
    const status = await follow(requestId, () => confirm(requestId, { maxAttempts, intervalMs }))
    // They have left meanwhile, and the next member must not be told of it.
    if (presentMemberId() !== owner) return null
    const result: RewardedAdResult = { ...record, ...status }
    if (isConfirmedReward(result)) return result
    if (!status.terminal) stillOpen = result
  }
  return stillOpen
}
