import { expect, test } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'

const backend = useStandIn()
const open = await loadPages(backend, '/pages/activity/electricity-record', '/pages/activity/orders')

async function opened(url: string) {
  await backend.signIn()
  return open(url)
}

test('cards that were gained and cards that were used are listed apart', async () => {
  const { root, tap } = await opened('/pages/activity/electricity-record')
  const titles = () => new Set([...root.querySelectorAll('article h2')].map(({ textContent }) => textContent))
  expect(titles()).toEqual(new Set(['获得电力卡']))
  await tap('使用记录')
  expect(titles()).toEqual(new Set(['使用电力卡']))
})

test('the cards whose button was tapped are the ones that are received', async () => {
  const list = ['COMPLETED', 'WAIT_RECEIVE'].map((status, at) => ({ id: at + 1, status, quantity: 1 }))
  await backend.fail('/energy/power-card/user-order/page', { answer: { code: 0, data: { list } } })
  const { tap } = await opened('/pages/activity/orders')
  await tap('确认收货')
  await backend.settled()
  expect(await backend.calls('/energy/power-card/user-order/receive')).toMatchObject([{ query: { id: '2' } }])
})
