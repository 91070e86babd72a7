import { expect, test } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'

const backend = useStandIn()
const open = await loadPages('/pages/activity/electricity-record', '/pages/activity/orders')

// The cards' animation asks whether it is on screen.
Object.assign(globalThis, {
  IntersectionObserver: class {
    observe() {}
    unobserve() {}
  },
})

async function opened(url: string) {
  await backend.signIn()
  const page = open(url)
  await backend.settled()
  return page
}

test('cards that were gained and cards that were used are listed apart', async () => {
  const { root, tap } = await opened('/pages/activity/electricity-record')
  const titles = () => new Set([...root.querySelectorAll('article h2')].map(({ textContent }) => textContent))
  expect(titles()).toEqual(new Set(['获得电力卡']))
  await tap('使用记录')
  expect(titles()).toEqual(new Set(['使用电力卡']))
})

test.each([
  ['orders', '/pages/activity/orders', '/energy/power-card/user-order/page'],
  ['records', '/pages/activity/electricity-record', '/energy/power-card/record/page'],
])('a refused list of %s offers the retry, and does not say that there is none', async (_, url, path) => {
  await backend.fail(path, { answer: { code: 1, msg: '系统繁忙' } })
  const { root, tap } = await opened(url)
  expect(root.textContent).not.toContain('暂无')
  await tap('重新加载')
  await backend.settled()
  expect(root.querySelector('li, article, .tile')).not.toBeNull()
})

test('the cards whose button was tapped are the ones that are received', async () => {
  const list = ['COMPLETED', 'WAIT_RECEIVE'].map((status, at) => ({ id: at + 1, status, quantity: 1 }))
  await backend.fail('/energy/power-card/user-order/page', { answer: { code: 0, data: { list } } })
  const { tap } = await opened('/pages/activity/orders')
  await tap('确认收货')
  await backend.settled()
  expect(await backend.calls('/energy/power-card/user-order/receive')).toMatchObject([{ query: { id: '2' } }])
})
