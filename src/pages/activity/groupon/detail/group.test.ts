/*
 * Pins down what groupView offers for each mix of status, membership and expiry, and what
 * groupShareInfo passes on for sharing.
 */
import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import type { CombinationRecordDetail } from '@/tamsel/api/promotion/combination'
import { groupShareInfo, groupView } from './group'

useStandIn()

// After the three inputs come text, label and action. A label without an action is a button that
// is off, and the unknown status 7 yields no view at all.
test.each([
  [1, true, true, '恭喜您~拼团成功', '查看订单', 'order'],
  [1, false, false, '抱歉~该团已满员', '我要开团', 'create'],
  [2, true, true, '拼团超时,已自动退款', '查看订单', 'order'],
  [2, false, true, '该团已解散', '我要开团', 'create'],
  [0, true, true, '拼团已结束,请关注下次活动', '查看订单', 'order'],
  [0, false, true, '拼团已结束,请关注下次活动', '去参团', undefined],
  [0, true, false, undefined, '邀请好友来拼团', 'invite'],
  [0, false, false, undefined, '立即参团', 'join'],
  [7, true, false, undefined, undefined, undefined],
])('status %i, member %s, expired %s', (status, isMember, hasExpired, ...expected) => {
  const view = groupView(status, isMember, hasExpired)
  expect([view?.text, view?.label, view?.action]).toEqual(expected)
})

test('an invitation leads to this very group, at its price', () => {
  const headRecord = { id: 31, activityId: 7, spuName: '跑鞋', picUrl: '', combinationPrice: 3980, userSize: 3 }
  // The id 31 lands in the query, and 3980 fen becomes 39.80 yuan.
  expect(groupShareInfo({ headRecord } as CombinationRecordDetail)).toMatchObject({
    query: 'spm=0.5.31.1.1',
    poster: { price: '39.80', grouponNum: 3 },
  })
})
