import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { deleteExpiredOrder, getEleGood, getPhoneGood, rechargeHistory } from './index'

const backend = useStandIn()

test('a guest gets the phone products even when the caller asks for a login', async () => {
  // `auth: true` loses because `getPhoneGood` spreads its anonymous options after the caller's;
  // the other order would shut guests out.
  await getPhoneGood({}, { auth: true })
  expect(await backend.calls('/recharge/product/list')).toMatchObject([{ query: { type: '2' } }])
})

test("products are asked for without the member's token, and the caller's type wins", async () => {
  await backend.signIn()
  await getPhoneGood({ type: 5 }, { isToken: true })
  await getEleGood()

  const calls = await backend.calls('/recharge/product/list')
  // Query values arrive as text: the caller's 5 replaces the default 2, and `getEleGood` keeps its
  // default 1.
  expect(calls.map(call => call.query.type)).toEqual(['5', '1'])
  expect(calls.filter(call => call.headers.authorization)).toEqual([])
})

test('the history needs a login and starts with the first twenty numbers', async () => {
  // The guest's attempt is missing from the calls listed below, so it was rejected before reaching
  // the backend.
  await expect(rechargeHistory()).rejects.toBeUndefined()
  await backend.signIn()
  await rechargeHistory()
  await rechargeHistory({ pageNo: 2 })

  const calls = await backend.calls('/recharge/user-phone-record/list')
  expect(calls.map(call => call.query)).toEqual([
    { pageNo: '1', pageSize: '20' },
    { pageNo: '2', pageSize: '20' },
  ])
})

test('the id of an order to delete cannot add fields to the query', async () => {
  await backend.signIn()
  // Without escaping, this would arrive as `id=7` plus a separate `all=true`.
  await deleteExpiredOrder('7&all=true')

  const [call] = await backend.calls('/recharge/order/delete')
  expect(call?.query).toEqual({ id: '7&all=true' })
  expect(call?.body).toEqual({})
})
