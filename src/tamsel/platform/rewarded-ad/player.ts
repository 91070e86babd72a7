// Hands a video to the host and waits for its answer.
import { within } from '@/tamsel/helper/async'
import { isAdCode, isAdName } from '../ad-placement'
import { callHost } from '../native-host/call'
import type { HostResult } from '../native-host/result'
import type { CancellationToken } from './cancellation'
import { failure } from './outcome'
import {
  createRewardedStateTracker,
  type RewardedAdStateEvent,
  type RewardedShowRequest,
  subscribeRewardedAdState,
} from './player-state'

export interface RewardedRunOptions {
  onState?: (event: RewardedAdStateEvent) => void
  cancellation?: CancellationToken
  /** 1 ms to 5 minutes; 2 minutes when absent. */
  timeoutMs?: number
}

const timeLimit = (timeoutMs = Number.NaN) =>
  Number.isFinite(timeoutMs) ? Math.min(Math.max(timeoutMs, 1), 300_000) : 120_000

/**
 * Resolves with whichever comes first: the host's answer, the time limit or the cancellation. The last two end only
 * the wait; the video plays on. It never rejects.
 */
export async function invokeNativeRewardedAd(
  request: RewardedShowRequest,
  { onState, cancellation, timeoutMs }: RewardedRunOptions = {},
): Promise<HostResult> {
  if (!isAdCode(request.placementCode) || !isAdName(request.sceneCode))
    return { ...failure('INVALID_ARGUMENT', '原生广告参数无效'), requestId: '' }

  const ownAnswer = (...why: Parameters<typeof failure>) => ({ ...failure(...why), requestId: request.requestId })
  const stopTracking = subscribeRewardedAdState(createRewardedStateTracker(request, onState).accept)
  let stopWatchingToken: (() => void) | undefined

  const answer = new Promise<HostResult>(resolve => {
    stopWatchingToken = cancellation?.subscribe(() => resolve(ownAnswer('CANCELLED')))
    callHost('showRewardedAd', request).then(
      result => resolve(!result || result.code === 'UNKNOWN_EVENT' ? ownAnswer('BRIDGE_UNAVAILABLE') : result),
      error => resolve(ownAnswer('PLAY_FAILED', error instanceof Error ? error.message : '')),
    )
  })

  return within(timeLimit(timeoutMs), answer, ownAnswer('TIMEOUT')).finally(() => {
    stopTracking()
    stopWatchingToken?.()
  })
}
