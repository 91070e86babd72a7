// The backend's word on an attempt: the only one that makes a reward.
import { getAttemptStatus } from '@/tamsel/api/app/rewarded-ad'
import { sleep } from '@/tamsel/helper/async'
import { clipText } from '@/tamsel/helper/text'
import { type Answer, answerOf } from '@/tamsel/request'
import { attemptFields, grantedAmount, isRewardState, REWARDED_AD_CODES, type RewardedOutcome } from './outcome'

export interface RewardedAttemptStatus extends RewardedOutcome {
  requestId: string
  serverConfirmed: boolean
  /** It will not change any more. */
  terminal: boolean
}

/** 0 means the usual value, in both. */
export interface PollOptions {
  maxAttempts?: number
  intervalMs?: number
}

export function normalizeRewardedStatus(answer: Answer, requestId: string): RewardedAttemptStatus | null {
  const fields = attemptFields(answer)
  if (!fields || clipText(fields.requestId, 80) !== requestId) return null
  const adStatus = clipText(fields.adStatus, 40)
  const rewardStatus = clipText(fields.rewardStatus, 40)
  const terminal = fields.terminal === true
  const serverConfirmed = fields.serverConfirmed === true
  const rewarded = terminal && serverConfirmed && adStatus === 'REWARDED' && isRewardState(rewardStatus)
  return {
    ok: rewarded || !terminal,
    rewarded,
    code: terminal ? adStatus || 'NO_REWARD' : 'REWARD_PENDING',
    // Whatever the host had to complain of no longer holds.
    ...(rewarded && { message: '' }),
    requestId,
    adStatus,
    rewardStatus,
    serverConfirmed,
    actualRewardAmount: rewarded ? grantedAmount(rewardStatus, fields.actualRewardAmount) : 0,
    terminal,
  }
}

const stillPending = (requestId: string, last: RewardedAttemptStatus | null): RewardedAttemptStatus => ({
  ok: true,
  rewarded: false,
  code: 'REWARD_PENDING',
  message: REWARDED_AD_CODES.REWARD_PENDING,
  requestId,
  adStatus: last?.adStatus || 'REWARDED',
  rewardStatus: last?.rewardStatus || 'PENDING',
  serverConfirmed: false,
  actualRewardAmount: 0,
  terminal: false,
})

/** Asks until the status is final or the tries are used up. A failed call only costs its try. */
export async function pollRewardedAttempt(requestId: string, { maxAttempts, intervalMs }: PollOptions = {}) {
  const tries = Math.min(Math.max(maxAttempts || 5, 1), 20)
  const pauseMs = Math.min(Math.max(intervalMs || 1500, 0), 10_000)
  let last: RewardedAttemptStatus | null = null
  for (let done = 0; done < tries; done++) {
    if (done > 0) await sleep(pauseMs)
    last = normalizeRewardedStatus(await answerOf(getAttemptStatus(requestId)), requestId) ?? last
    if (last?.terminal) return last
  }
  return stillPending(requestId, last)
}
