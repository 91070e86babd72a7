// An attempt goes open → watched → confirmed, or ends without reward. The phone reports how its video ended.

import { randomUUID } from 'node:crypto'
import type { RewardedAttemptRequest, RewardedStatusRecord } from '@/tamsel/api/app/rewarded-ad'
import { credit } from '../assets/book'
import type { Member } from '../core/accounts'
import { type Call, defineArea, refuse } from '../core/area'
import { midnight } from '../core/clock'
import { type World, worldState } from '../core/world'
import { videoPlacement } from './ad-placement'

const POINTS_A_VIDEO = 10
const OPEN_FOR_MS = 10 * 60_000

export type VideoEnd = 'WATCHED' | 'CLOSED_NO_REWARD' | 'LOAD_FAILED' | 'PLAY_FAILED'

interface Attempt {
  installId: string | null
  member: Member | undefined
  /** Such a video counts towards a facility's activation, and earns no points. */
  facilityTypeCode: string | undefined
  createTime: number
  status: Required<RewardedStatusRecord>
}

/**
 * The attempts of one world, by request id, with the two settings that decide how a watched video
 * is confirmed.
 */
const ledger = worldState(() => ({ attempts: new Map<string | undefined, Attempt>(), delayMs: 0, refuses: false }))

const attemptsOf = (world: World) => [...ledger(world).attempts.values()]

/** What a facility's condition "INCENTIVE_VIDEO_WATCH" counts. */
export const confirmedVideos = (world: World, member: Member, facilityTypeCode: string) =>
  attemptsOf(world).filter(
    attempt =>
      attempt.member === member &&
      attempt.facilityTypeCode === facilityTypeCode &&
      attempt.status.adStatus === 'REWARDED',
  ).length

/**
 * Counts by installation and not by member, so viewers who are not signed in have a limit too. An
 * attempt belongs to the day it was opened, and one that was closed early, failed or expired uses
 * up nothing.
 */
function watchedToday(world: World, installId: string | null) {
  const today = midnight(world.now())
  return attemptsOf(world).filter(
    attempt =>
      attempt.installId === installId &&
      attempt.createTime >= today &&
      ['WATCHED', 'REWARDED'].includes(attempt.status.adStatus),
  ).length
}

/**
 * Ends an attempt. The defaults fit an end without points, so only a caller that grants or skips a
 * reward has to name it. The status is changed in place, since the attempt keeps this one object.
 */
function settle({ status }: Attempt, adStatus: string, rewardStatus = 'NOT_APPLICABLE', actualRewardAmount = 0) {
  Object.assign(status, { adStatus, rewardStatus, actualRewardAmount, terminal: true, serverConfirmed: true })
}

/**
 * Decides the reward of a watched video. The order matters: a refusal comes before everything, and
 * a viewer without an account is skipped even when a facility was named. A facility's video ends
 * as "REWARDED" with 0 points, which is what `confirmedVideos` looks for.
 */
function confirm(world: World, attempt: Attempt) {
  if (ledger(world).refuses) return settle(attempt, 'VERIFY_FAILED')
  if (!attempt.member) return settle(attempt, 'REWARDED', 'SKIPPED_ANONYMOUS')
  if (attempt.facilityTypeCode) return settle(attempt, 'REWARDED')
  credit(
    world,
    attempt.member,
    { point: POINTS_A_VIDEO },
    { bizType: 'REWARDED_VIDEO', name: '观看视频奖励', bizId: attempt.status.requestId },
  )
  settle(attempt, 'REWARDED', 'GRANTED', POINTS_A_VIDEO)
}

/**
 * Opens an attempt after two checks that each stop it by refusing, so a refused request leaves
 * nothing in the ledger.
 */
function openAttempt({ world, viewer, request, body }: Call<RewardedAttemptRequest>) {
  const { placementCode, sceneCode, extJson } = body
  const installId = request.headers.get('x-app-install-id')
  const placement = videoPlacement(world, sceneCode)
  // The app must name the placement that is in force for the scene; another code is refused like a
  // placement that is switched off.
  if (!placement?.enabled || placement.placementCode !== placementCode) refuse(1_030_001_001, '该活动暂不可用')
  // A limit of 0 or none means no limit. With the usual 10, the eleventh attempt is refused once
  // ten videos were watched that day.
  if (placement.dailyLimit && watchedToday(world, installId) >= placement.dailyLimit)
    refuse(1_030_001_002, '今日观看次数已用完，明天再来吧')

  const requestId = `rv-${randomUUID()}`
  const attempt: Attempt = {
    installId,
    member: viewer,
    facilityTypeCode: extJson?.facilityTypeCode,
    createTime: world.now(),
    status: {
      requestId,
      adStatus: 'OPEN',
      rewardStatus: 'PENDING',
      terminal: false,
      serverConfirmed: false,
      actualRewardAmount: 0,
    },
  }
  ledger(world).attempts.set(requestId, attempt)
  // The state is checked when the ten minutes are over, so an attempt that was watched or has
  // ended by then is left alone.
  world.at(attempt.createTime + OPEN_FOR_MS, () => attempt.status.adStatus === 'OPEN' && settle(attempt, 'EXPIRED'))
  // Points are promised only without `extJson`, because a video for a facility earns none.
  return { requestId, placementCode, ...(!extJson && { rewardType: 'POINT', rewardAmount: POINTS_A_VIDEO }) }
}

export default defineArea({
  operations: {
    'POST /app/rewarded-ad/attempts': openAttempt,

    'GET /app/rewarded-ad/attempts/:requestId/status': ({ world, params }) =>
      ledger(world).attempts.get(params.requestId)?.status ?? refuse(1_030_001_003, '广告任务不存在'),
  },

  controls: {
    /** What the host tells the backend. Only the first report of an attempt counts; each is answered with its status. */
    reportVideoEnd(world, { requestId, end }: { requestId: string; end: VideoEnd }) {
      const attempt = ledger(world).attempts.get(requestId)
      // A second report changes nothing, so a video cannot be credited twice. For an unknown id
      // the answer is undefined.
      if (attempt?.status.adStatus !== 'OPEN') return attempt?.status
      if (end === 'WATCHED') {
        // Set before the confirmation is planned: from here on neither another report nor the
        // expiry can touch the attempt.
        attempt.status.adStatus = end
        // The delay is read now, but whether rewards are refused is read when the confirmation
        // runs.
        world.at(world.now() + ledger(world).delayMs, () => confirm(world, attempt))
      } else {
        settle(attempt, end)
      }
      return attempt.status
    },

    /** How long after a video its reward is decided, and whether it is then refused. */
    setRewardConfirmation(world, { delayMs = 0, refuses = false }: { delayMs?: number; refuses?: boolean }) {
      // A setting that is left out goes back to its default, so an empty call restores prompt,
      // granted rewards.
      Object.assign(ledger(world), { delayMs, refuses })
    },
  },
})
