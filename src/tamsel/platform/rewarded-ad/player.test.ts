/*
 * Checks the two places where host data enters: the tracker that orders state events, and the
 * reading of the final answer. Both are called directly, without a host or a backend.
 */
import { expect, test } from 'vitest'
import { interpretNativeRewardedResult } from './native-result'
import { createRewardedStateTracker } from './player-state'

const REQUEST = { requestId: 'r1', placementCode: 'VIDEO', sceneCode: 'MY_PAGE' }
const REWARD = { ok: true, rewarded: true, code: 'REWARDED', rewardStatus: 'GRANTED', actualRewardAmount: 10 }

// In the second row 'loaded' may not follow 'shown', and the repeated 'shown' is refused too. In
// the third, 'verifying' needs 'shown' first and 'paused' is no known state.
test.each([
  ['loaded shown verifying completed', 'loaded shown verifying completed'],
  ['shown loaded shown', 'shown'],
  ['loaded verifying paused', 'loaded'],
  ['failed completed', 'failed'],
])('of the states "%s" the tracker passes "%s"', (sent, passed) => {
  const heard: string[] = []
  const tracker = createRewardedStateTracker(REQUEST, ({ state }) => heard.push(state))
  for (const state of sent.split(' ')) tracker.accept({ ...REQUEST, state })
  expect(heard.join(' ')).toBe(passed)
})

test.each(['requestId', 'placementCode', 'sceneCode'])('an event with another %s is not for this video', field => {
  // 'shown' is allowed as a first state, so only the differing field can cause the refusal.
  expect(createRewardedStateTracker(REQUEST).accept({ ...REQUEST, [field]: 'OTHER', state: 'shown' })).toBe(false)
})

// The text 'true' is no confirmation, since only the boolean counts. LOAD_FAILED stays a failure
// even when the host adds `ok: true`.
test.each([
  [REWARD, { rewarded: true, adStatus: 'REWARDED', actualRewardAmount: 10 }],
  [
    { ...REWARD, rewardStatus: 'SKIPPED_ANONYMOUS' },
    { rewarded: true, actualRewardAmount: 0 },
  ],
  [
    { ...REWARD, rewardStatus: 'PENDING' },
    { rewarded: false, code: 'SERVER_CONFIRM_FAILED' },
  ],
  [
    { ...REWARD, serverConfirmed: 'true' },
    { code: 'SERVER_CONFIRM_FAILED', message: '广告结果尚未完成服务端确认' },
  ],
  [
    { ...REWARD, requestId: 'r2' },
    { code: 'INVALID_NATIVE_RESULT', message: '原生广告返回的任务编号不匹配' },
  ],
  [
    { code: 'TIMEOUT', serverConfirmed: false },
    { code: 'TIMEOUT', adStatus: 'TIMEOUT', rewardStatus: 'NOT_APPLICABLE' },
  ],
  [
    { code: 'CLOSED_NO_REWARD', ok: true },
    { ok: true, rewarded: false, code: 'CLOSED_NO_REWARD' },
  ],
  [
    { code: 'LOAD_FAILED', ok: true, message: '无填充' },
    { ok: false, code: 'LOAD_FAILED', message: '无填充' },
  ],
  [
    { code: 'LOAD_FAILED', rewarded: true },
    { rewarded: false, message: '原生广告返回了未知状态', adStatus: 'PLAY_FAILED' },
  ],
])("the host's answer %o", (fields, outcome) => {
  // The row's fields come last, so a row can replace the request id or the confirmation.
  const answer = { requestId: 'r1', serverConfirmed: true, ...fields }
  expect(interpretNativeRewardedResult(answer, 'r1')).toMatchObject(outcome)
})
