import { beforeEach, expect, test, vi } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { go } from '@/tamsel/router'

// Only `go` is replaced; the rest of the router stays real.
vi.mock('@/tamsel/router', async original => ({ ...(await original()), go: vi.fn() }))

const DAY_MS = 24 * 3_600_000
const FULL_GROUP = 31006

const backend = useStandIn()
const openPage = await loadPages(
  backend,
  '/pages/activity/index',
  '/pages/activity/groupon/detail',
  '/pages/activity/groupon/list',
  '/pages/activity/groupon/order',
  '/pages/activity/seckill/list',
)

const opened = (url: string) => openPage(`/pages/activity/${url}`)

async function lastQuery(path: string) {
  // The request may still be under way after a tap. The last call is taken because opening the
  // page has often sent one to the same path already.
  await backend.settled()
  return (await backend.calls(path)).at(-1)?.query
}

beforeEach(async () => {
  vi.mocked(go).mockClear()
  await backend.signIn()
})

test('a group leads to its order', async () => {
  const page = await opened('groupon/order')
  await page.tap('订单详情')
  expect(go).toHaveBeenLastCalledWith('/pages/order/detail', { id: 20010 })
})

test('a group that has failed is not among those under way', async () => {
  const page = await opened('groupon/order')
  // The clock moves on while the page is open, so the group runs out before the tab is chosen.
  await backend.stepTime(DAY_MS)
  await page.tap('进行中')
  await backend.settled()
  expect(page.text()).toContain('暂无拼团记录')
})

test('whoever finds a group full opens one of their own', async () => {
  const page = await opened(`groupon/detail?id=${FULL_GROUP}`)
  for (const name of ['我要开团', '立即开团']) await page.tap(name)
  // The order page gets its input as JSON in `data`. A head id of null means that the buyer joins
  // no existing group.
  const [, query] = vi.mocked(go).mock.lastCall ?? []
  expect(JSON.parse((query as { data: string }).data)).toMatchObject({ combinationHeadId: null })
})

// The closing ￥ follows the price at once, so 30.90 cannot be the beginning of a longer number.
test.each([
  ['groupon/list', /长绒棉毛巾.*?￥30\.90￥/],
  ['seckill/list', /云絮四层气垫压花抽纸.*?￥6\.90￥/],
])('%s names the price of its offers', async (url, offer) => {
  expect((await opened(url)).text()).toMatch(offer)
})

// A count of null in a good answer is a true zero; a failed request must not look like one, and
// reads '--'.
test.each([
  ['nobody has bought in a group yet', { answer: { code: 0, data: { avatars: [], userCount: null } } }, /^0人参与/],
  ['the count did not arrive', { status: 500 }, /^--人参与/],
])('it is told apart whether %s', async (_, fault, words) => {
  // Set before the page opens, since the summary is asked for while it loads.
  await backend.fail('/promotion/combination-record/get-summary', fault)
  const { root } = await opened('groupon/list')
  expect(root.querySelector('.members')?.textContent).toMatch(words)
})

test('each slot has its own flash sales', async () => {
  const page = await opened('seckill/list')
  await page.tap('16:00')
  expect(await lastQuery('/promotion/seckill-activity/page')).toMatchObject({ configId: '4004' })
})

test('the goods of a full reduction go on past the first page', async () => {
  const page = await opened('index?activityId=6001')
  page.reachBottom()
  // The second page must repeat the filter of the first, or goods outside the reduction would join
  // the list.
  expect(await lastQuery('/product/spu/page')).toMatchObject({ pageNo: '2', categoryIds: expect.any(String) })
})
