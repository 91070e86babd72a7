import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { answerOf } from '@/tamsel/request'
import { createCouponPackageOrder, getCouponSelectList, getNewUserGiftPreview } from '.'

const backend = useStandIn()

test('a package is named by its id or by a whole record', async () => {
  await backend.signIn()
  await createCouponPackageOrder('7')
  await createCouponPackageOrder({ packageId: 8, count: 2 })
  const calls = await backend.calls('/coupon/package-order/create')
  // A bare id is wrapped in a record and keeps its type, so '7' stays text.
  expect(calls.map(({ body }) => body)).toEqual([{ packageId: '7' }, { packageId: 8, count: 2 }])
})

// Guests may ask by default; `auth: true` stops their request before it is sent.
test.each([
  [undefined, 1],
  [{ auth: true }, 0],
])('with the options %j a guest asks for the gift preview %i times', async (options, times) => {
  await answerOf(getNewUserGiftPreview(options))
  expect(await backend.calls('/coupon/issue-activity/new-user/preview')).toHaveLength(times)
})

test('the coupon choice of a recharge is empty without asking the backend', async () => {
  // Signed in, so the empty call list can't be put down to a missing login.
  await backend.signIn()
  expect(await getCouponSelectList({ orderAmount: 100 })).toMatchObject({ code: 0, data: { usableList: [] } })
  expect(await backend.calls()).toEqual([])
})
