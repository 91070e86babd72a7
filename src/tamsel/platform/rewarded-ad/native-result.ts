/*
 * Turns the host's untyped answer about one video into a `RewardedOutcome`. `interpret` checks
 * shape and request id first, then the codes that need no confirmation, then the confirmation
 * flag; only an answer that passes all three reaches `interpretConfirmed`, which looks for
 * contradictions. The exported function lays defaults under the result, because `failure` sets no
 * statuses and no amount.
 */
import { isRecord } from '@/tamsel/helper/record'
import { clipText } from '@/tamsel/helper/text'
import { countOf } from '../ad-placement'
import { failure, grantedAmount, isRewardState, type RewardedOutcome } from './outcome'

/** An answer that the host says it has confirmed with the backend. It must still agree with itself. */
function interpretConfirmed(answer: Record<string, unknown>, code: string, message: string): RewardedOutcome {
  const [ok, rewarded] = [answer.ok === true, answer.rewarded === true]
  const adStatus = clipText(answer.adStatus, 40) || code
  const rewardStatus = clipText(answer.rewardStatus, 40)

  if (code === 'REWARDED' && rewarded) {
    // A claimed reward with a status like PENDING becomes an unrewarded failure, which sends the
    // caller to the backend.
    if (!ok || !isRewardState(rewardStatus)) return failure('SERVER_CONFIRM_FAILED', message)
    const actualRewardAmount = grantedAmount(rewardStatus, answer.actualRewardAmount)
    return { ok, rewarded, code, message: '', adStatus, rewardStatus, actualRewardAmount }
  }

  const isClosed = code === 'CLOSED_NO_REWARD' && ok
  const hasFailed = code === 'LOAD_FAILED' || code === 'PLAY_FAILED'
  // LOAD_FAILED with `rewarded: true`, CLOSED_NO_REWARD without `ok`, and REWARDED without
  // `rewarded` all contradict themselves and end here.
  if (rewarded || !(isClosed || hasFailed)) return failure('INVALID_NATIVE_RESULT')
  return {
    ok: isClosed,
    rewarded,
    code,
    message,
    adStatus,
    rewardStatus: rewardStatus || 'NOT_APPLICABLE',
    actualRewardAmount: countOf(answer.actualRewardAmount),
  }
}

function interpret(answer: unknown, requestId: string): RewardedOutcome {
  if (!isRecord(answer)) return failure('INVALID_NATIVE_RESULT', '原生广告没有返回有效结果')
  if (clipText(answer.requestId, 80) !== requestId)
    return failure('INVALID_NATIVE_RESULT', '原生广告返回的任务编号不匹配')

  const code = clipText(answer.code, 40)
  const message = clipText(answer.message, 200)
  // A time-out that also claims a reward is not taken at its word; it falls through to the checks
  // below.
  if ((code === 'TIMEOUT' || code === 'BRIDGE_UNAVAILABLE') && answer.rewarded !== true)
    return { ...failure(code, message), adStatus: code }
  if (answer.serverConfirmed !== true) return failure('SERVER_CONFIRM_FAILED', message)
  return interpretConfirmed(answer, code, message)
}

/** What the host's answer claims. "REWARDED" and "SERVER_CONFIRM_FAILED" both mean: now ask the backend. */
export const interpretNativeRewardedResult = (answer: unknown, requestId: string): RewardedOutcome => ({
  adStatus: 'PLAY_FAILED',
  rewardStatus: 'NOT_APPLICABLE',
  actualRewardAmount: 0,
  ...interpret(answer, requestId),
})
