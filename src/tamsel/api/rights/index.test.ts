/*
 * Checks that `getOrder` lets a caller silence the error toast without losing the login
 * requirement.
 */
import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { getOrder } from './index'

const backend = useStandIn()

test("a caller's options are merged last and leave the login check in place", async () => {
  await expect(getOrder({ id: 5 }, { showError: false })).rejects.toBeUndefined()

  await backend.signIn()
  // Two failures are queued, one for each `getOrder` call that follows.
  await backend.fail('/rights/order/get', { answer: { code: 1, msg: '订单不存在' }, times: 2 })
  await getOrder({ id: 5 }, { showError: false })
  expect(backend.toast()).toBeUndefined()
  await getOrder({ id: 5 })
  expect(backend.toast()).toBe('订单不存在')
})
