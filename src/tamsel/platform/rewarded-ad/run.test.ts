/*
 * Drives whole runs, recoveries and polls against a test backend and a stubbed host runtime.
 * `player` decides what the host answers to a show request, while `watch` tells the backend
 * separately that the video was seen, so the two can disagree. Storage, the placement cache and
 * the host listener are shared module state, which is why the order of steps within a test
 * matters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { setStorage } from '@/kit/storage'
import { useUserStore } from '@/tamsel/stores/user'
import { recoverRewardedAttempts, runRewardedAd } from '.'
import { createCancellationToken } from './cancellation'
import { readPendingRewardedAttempts, savePendingRewardedAttempt } from './pending'
import { placementCache } from './placement-cache'
import type { RewardedShowRequest } from './player-state'
import { pollRewardedAttempt } from './status'

/**
 * Vitest moves `vi.mock` above the imports, so an array its factory uses has to be hoisted as
 * well.
 */
const pauses = vi.hoisted((): number[] => [])
vi.mock('@/tamsel/helper/async', async original => ({
  ...(await original<object>()),
  // Records the pause instead of waiting. The rest of the module stays real, including the time
  // limit around the host's answer.
  sleep: async (ms: number) => void pauses.push(ms),
}))

const SCENE = { sceneCode: 'MY_PAGE', moduleAppId: 'main', pageRoute: '/pages/index/user' }
const CLAIM = { ok: true, rewarded: true, code: 'REWARDED', serverConfirmed: true, rewardStatus: 'GRANTED' }
const ATTEMPTS = '/app/rewarded-ad/attempts'

const backend = useStandIn()
const player = vi.fn<(request: RewardedShowRequest) => Promise<unknown>>()
/**
 * Set when the code registers its host listener. That happens once for all tests, so it must not
 * be cleared between them.
 */
let tellState: (payload: object) => void

/**
 * A host that gives no answer; only the time limit or a cancellation can end such a wait.
 */
const never = () => new Promise<never>(() => {})
const watch = ({ requestId }: RewardedShowRequest) => backend.control('reportVideoEnd', { requestId, end: 'WATCHED' })

beforeEach(async () => {
  vi.stubGlobal('VoltaraRuntime', {
    getDeviceInfo: () => ({ osName: 'android' }),
    getAppInfo: () => ({ appVersionCode: 509 }),
    onEvent(_name: string, listener: typeof tellState) {
      tellState = listener
      return () => {}
    },
    sendEvent(name: string, request: RewardedShowRequest, reply: (answer: unknown) => void) {
      // Only showing a video waits for `player`; other events, such as the preload, are answered
      // at once.
      if (name === 'ad.rewarded.show') void player(request).then(reply)
      else reply({ ok: true })
    },
  })
  // A placement kept from an earlier test would hide the settings that this one makes in the
  // backend.
  placementCache.invalidate()
  await backend.signIn()
})
afterEach(() => {
  player.mockReset()
  // Emptied in place, because the mocked `sleep` holds this same array.
  pauses.length = 0
})

test('a reward that only the host claims stays pending, and two recoveries report it once', async () => {
  await backend.control('setRewardConfirmation', { delayMs: 30_000 })
  player.mockImplementation(request => watch(request).then(() => ({ ...request, ...CLAIM })))
  expect(await runRewardedAd(SCENE)).toMatchObject({ code: 'REWARD_PENDING', rewarded: false, terminal: false })
  // Five tries with no pause before the first make four pauses.
  expect(pauses).toEqual([1500, 1500, 1500, 1500])
  expect(await recoverRewardedAttempts(SCENE)).toMatchObject({ code: 'REWARD_PENDING' })

  await backend.stepTime(30_000)
  // Another page gets nothing, and the attempt must remain stored for the recovery that follows.
  expect(await recoverRewardedAttempts({ ...SCENE, pageRoute: '/pages/activity/compute-center' })).toBeNull()
  // Both start before either has finished, yet only one may report the reward.
  expect(await Promise.all([recoverRewardedAttempts(SCENE), recoverRewardedAttempts(SCENE)])).toMatchObject([
    { rewarded: true, serverConfirmed: true, actualRewardAmount: 10 },
    null,
  ])
  expect(readPendingRewardedAttempts()).toEqual([])
})

test('an open attempt waits for its member, also when they leave while it is asked about', async () => {
  await backend.control('setRewardConfirmation', { delayMs: 30_000 })
  player.mockImplementation(request => watch(request).then(() => ({ ...request, ...CLAIM })))
  const { requestId } = await runRewardedAd(SCENE)
  await backend.stepTime(30_000)
  const reads = async () => (await backend.calls(`${ATTEMPTS}/${requestId}/status`)).length
  // The run itself has already polled, so later reads are compared with this count and not with
  // zero.
  const readsBefore = await reads()

  await backend.signIn(10002)
  expect(await recoverRewardedAttempts(SCENE)).toBeNull()
  useUserStore().logout()
  expect(await recoverRewardedAttempts(SCENE)).toBeNull()
  // For another member or a visitor, the status is not even asked.
  expect(await reads()).toBe(readsBefore)

  await backend.signIn(10001)
  // Deliberately not awaited, so that the member changes while the recovery is under way.
  const recovery = recoverRewardedAttempts(SCENE)
  await backend.signIn(10002)
  expect(await recovery).toBeNull()
})

test('a time-out ends the run without asking the backend', async () => {
  player.mockImplementation(never)
  // 0 is a finite number, so it is raised to 1 ms and does not mean the usual two minutes.
  const result = await runRewardedAd(SCENE, { timeoutMs: 0 })
  expect(result).toMatchObject({ code: 'TIMEOUT', message: '广告加载超时，请稍后重试' })
  expect(await backend.calls(`${ATTEMPTS}/${result.requestId}/status`)).toEqual([])
  expect(readPendingRewardedAttempts()).toEqual([])
})

test('a time-out after "completed" loses no reward', async () => {
  player.mockImplementation(request => {
    // The player's 'completed' arrives although the final answer never does. The run then asks the
    // backend, whose confirmed reward also clears the time-out message.
    tellState({ ...request, state: 'completed' })
    return watch(request).then(never)
  })
  expect(await runRewardedAd(SCENE, { timeoutMs: 200 })).toMatchObject({
    code: 'REWARDED',
    rewarded: true,
    message: '',
  })
})

test.each([null, { ok: false, code: 'UNKNOWN_EVENT' }])('a host that answers %j is told as too old', async answer => {
  player.mockResolvedValue(answer)
  expect(await runRewardedAd(SCENE)).toMatchObject({ code: 'BRIDGE_UNAVAILABLE', continueWithoutReward: false })
})

test('cancelled before the video, none plays and no reward is said to be on its way', async () => {
  // The placement would allow going on without a reward, so the `false` below is due to the
  // cancellation.
  await backend.control('setVideoPlacement', { fallbackMode: 'CONTINUE_WITHOUT_REWARD' })
  const cancellation = createCancellationToken()
  const run = runRewardedAd(SCENE, { cancellation })
  cancellation.cancel()
  expect(await run).toMatchObject({ code: 'CANCELLED', continueWithoutReward: false })
  expect(player).not.toHaveBeenCalled()
  expect(readPendingRewardedAttempts()).toEqual([])
})

test('left during the video, the attempt stays open and is dropped once it has expired', async () => {
  const cancellation = createCancellationToken()
  // Cancelling from inside the player means the video has already started, so a reward may still
  // come and the attempt is kept.
  player.mockImplementation(() => {
    cancellation.cancel()
    return never()
  })
  expect(await runRewardedAd(SCENE, { cancellation })).toMatchObject({ code: 'REWARD_PENDING' })
  expect(readPendingRewardedAttempts()).toHaveLength(1)

  await backend.stepTime(3_600_000)
  expect(await recoverRewardedAttempts(SCENE)).toBeNull()
  expect(readPendingRewardedAttempts()).toEqual([])
})

test('the facility goes with the attempt', async () => {
  player.mockImplementation(request => watch(request).then(() => ({ ...request, ...CLAIM })))
  // The spaces around the code are there to show that it reaches the backend trimmed.
  const result = await runRewardedAd({ ...SCENE, extJson: { v: 1, facilityTypeCode: ' EDGE ' } })
  expect(result).toMatchObject({ rewarded: true, rewardType: 'NONE', actualRewardAmount: 0 })
  expect(await backend.calls(ATTEMPTS)).toMatchObject([{ body: { extJson: { v: 1, facilityTypeCode: 'EDGE' } } }])
})

// Each row breaks one rule: the version, an extra field, and a code in lower case.
test.each([
  { v: 2, facilityTypeCode: 'EDGE' },
  { v: 1, facilityTypeCode: 'EDGE', amount: 9 },
  { v: 1, facilityTypeCode: 'edge' },
])('%o is no facility', async extJson => {
  await expect(runRewardedAd({ ...SCENE, extJson })).rejects.toThrow('激励广告参数无效')
})

// The second answer counts as successful by its code 0, but names a placement other than the one
// asked for.
test.each([
  [{ status: 500 }, 'CREATE_ATTEMPT_FAILED'],
  [{ answer: { code: 0, data: { requestId: 'r1', placementCode: 'OTHER' } } }, 'INVALID_ATTEMPT'],
])('an attempt answered %o plays nothing', async (fault, code) => {
  await backend.fail(ATTEMPTS, fault)
  await expect(runRewardedAd(SCENE)).rejects.toMatchObject({ code })
  expect(player).not.toHaveBeenCalled()
})

test('a poll tries 20 times at most, and 0 is the usual pause', async () => {
  // 50 is cut to 20 tries, which leaves 19 pauses between them; an interval of 0 falls back to
  // 1500 ms.
  expect(await pollRewardedAttempt('unknown', { maxAttempts: 50, intervalMs: 0 })).toMatchObject({ terminal: false })
  expect(pauses).toEqual(Array(19).fill(1500))
})

test('the pending list keeps the newest 50 valid records, reads a single one, and drops what names no member', () => {
  const KEY = 'mrw_rewarded_ad_pending_attempt'
  const ids = () => readPendingRewardedAttempts().map(({ requestId }) => requestId)
  setStorage(KEY, { requestId: 'old' })
  expect(ids()).toEqual([])
  setStorage(KEY, { requestId: 'single', memberId: '10001' })
  expect(ids()).toEqual(['single'])

  const stored = Array.from({ length: 60 }, (_, index) => ({ requestId: `r${index}`, memberId: '10001' }))
  // Adds a null, an id with a space and a second r59. The first two are dropped, and the duplicate
  // merges with the first r59.
  setStorage(KEY, [...stored, null, { requestId: 'a b', memberId: '10001' }, { requestId: 'r59', memberId: '10001' }])
  savePendingRewardedAttempt({
    ...SCENE,
    requestId: 'new',
    memberId: '10001',
    placementCode: 'VIDEO',
    fallbackMode: 'BLOCK_AND_TIP',
  })
  // Reading keeps r10 to r59; adding 'new' makes 51, so r10 goes and 49 old records remain before
  // it.
  expect(ids()).toEqual([...stored.slice(11).map(({ requestId }) => requestId), 'new'])
})
