/*
 * Opens the pickup store page as a signed-in member, taps one store and checks that this store is
 * the one announced to listeners.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { SELECT_PICK_UP_INFO } from '@/biz/address/pickers'

const backend = useStandIn()
const openPage = await loadPages(backend, '/pages/user/goods_details_store/index')
beforeEach(() => backend.signIn())

test('the pickup store that was tapped is the one chosen', async () => {
  const hear = vi.fn()
  // Subscribed before the tap, since the choice is announced in response to it.
  SELECT_PICK_UP_INFO.on(hear)
  const page = await openPage('/pages/user/goods_details_store/index')
  await page.tap('竹影巷店')
  expect(hear).toHaveBeenCalledWith({
    addressInfo: expect.objectContaining({ name: expect.stringContaining('竹影巷店') }),
  })
})
