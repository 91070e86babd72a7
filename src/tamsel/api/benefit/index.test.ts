/*
 * Checks that the catalogue is open to guests while orders need a login, and that benefit calls
 * throw their failures instead of toasting them.
 */
import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { cancel, orders, products } from './index'

const backend = useStandIn()
const firstPage = { pageNo: 1, pageSize: 12 }

test('a guest browses the catalogue and gets the bare data', async () => {
  const page = { list: [{ id: 3, name: '视频会员月卡' }], total: 1 }
  await backend.fail('/benefit/product/page', { answer: { code: 0, msg: '', data: page } })

  expect(await products({ ...firstPage, keyword: '视频', categoryId: undefined })).toEqual(page)
  const [call] = await backend.calls()
  // The undefined `categoryId` is left out, and numbers arrive as text.
  expect(call?.query).toEqual({ pageNo: '1', pageSize: '12', keyword: '视频' })
})

test("a guest's orders are never asked for", async () => {
  // The rejection carries no error object, so a caller can't count on a message.
  await expect(orders(firstPage)).rejects.toBeUndefined()
  expect(await backend.calls()).toEqual([])
})

// An empty `msg` and a missing answer both end in the fallback text of `benefitRequest`.
test.each([
  ['a refusal', { answer: { code: 1, msg: '订单状态已变化', data: {} } }, '订单状态已变化'],
  ['a refusal without words', { answer: { code: 1, msg: '' } }, '服务暂不可用，请稍后重试'],
  ['no answer', { status: 0 }, '服务暂不可用，请稍后重试'],
])('%s is thrown, not toasted', async (_, fault, message) => {
  // Cancelling carries the login option, so a guest's call would not get as far as the fault.
  await backend.signIn()
  await backend.fail('/benefit/order/cancel', fault)

  await expect(cancel({ id: 71, version: 2 })).rejects.toThrow(message)
  expect(backend.toast()).toBeUndefined()
  expect(await backend.calls('/benefit/order/cancel')).toMatchObject([{ method: 'POST', body: { id: 71, version: 2 } }])
})
