import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { SEARCH, useOrderList } from './use-order-list'

const backend = useStandIn()
const LIST = '/recharge/user-order/list'

async function openList(query = '') {
  await backend.signIn()
  const { result } = inPage(useOrderList, `/pages/recharge/order-list${query}`)
  await backend.settled()
  return result
}

test('a short page does not end the list; an empty one does', async () => {
  const { list } = await openList()
  await list.loadMore()
  expect([list.items.length, list.end]).toEqual([13, 'more'])
  await list.loadMore()
  expect(list.end).toBe('noMore')
})

test('a switch of kind loads at once, and the late answer for the former tab stays out', async () => {
  const orders = await openList()
  await backend.fail(LIST, { delayMs: 200 })
  await Promise.all([orders.showStatus(2), orders.showType(1)])
  expect(orders.list.items.map(({ orderType }) => orderType)).toEqual(Array(9).fill(1))
})

test('a search masks the accounts again, but remembers them', async () => {
  const { list, accounts, searchFor } = await openList('?orderType=1')
  const [order] = list.items
  if (!order) throw new Error('The list is empty')
  await accounts.toggleAccount(order)
  expect(accounts.textOf(order)).toBe('3301067215489')

  await searchFor(' 33010 ')
  await searchFor('33010')
  expect((await backend.calls(LIST)).map(({ query }) => query.keyword)).toEqual([undefined, '33010'])
  expect(accounts.textOf(order)).toBe('330****5489')
  await accounts.toggleAccount(order)
  expect(await backend.calls('/recharge/order/account')).toHaveLength(1)
})

test("the app's search event replaces the query, but not the kind", async () => {
  const { list } = await openList()
  SEARCH.emit({ keyword: '610094', orderType: 1 })
  await backend.settled()
  expect(list.items).toMatchObject([{ id: 610094, orderType: 2 }])
})

test('the next page keeps the search, the kind and the status', async () => {
  const orders = await openList()
  await orders.searchFor('6100')
  await orders.showStatus(3)
  await orders.list.loadMore()
  const [first, next] = (await backend.calls(LIST)).slice(-2)
  expect(first?.query).toMatchObject({ keyword: '6100', orderType: '2', orderStatus: '100' })
  expect(next?.query).toEqual({ ...first?.query, pageNo: '2' })
})

test('each order shows its own account', async () => {
  const { list, accounts } = await openList()
  const ends = () => list.items.map(order => accounts.textOf(order).slice(-4))
  const masked = ends()
  for (const order of list.items) await accounts.toggleAccount(order)
  expect(new Set(masked).size).toBeGreaterThan(1)
  expect(ends()).toEqual(masked)
})

test('an unpaid order of four minutes ago can be paid for another 26', async () => {
  const { list } = await openList()
  const minutesLeft = (Number(list.items.find(({ id }) => id === 610100)?.payDeadline) - Date.now()) / 60_000
  expect(Math.round(minutesLeft)).toBe(26)
})
