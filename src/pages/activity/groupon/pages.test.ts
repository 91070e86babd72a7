import { beforeEach, expect, test, vi } from 'vitest'
import { drawn } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { go } from '@/tamsel/router'
import DetailPage from './detail.vue'
import RecordsPage from './order.vue'

// Only go is replaced; the rest of the router stays real.
vi.mock('@/tamsel/router', async original => ({ ...(await original()), go: vi.fn() }))

const DAY_MS = 24 * 3_600_000
const FULL_GROUP = 31006

const backend = useStandIn()

beforeEach(async () => {
  vi.mocked(go).mockClear()
  await backend.signIn()
})

test('a group leads to its order, and is not among those under way once it has failed', async () => {
  const page = drawn(RecordsPage)
  await backend.settled()
  await page.tap('订单详情')
  expect(go).toHaveBeenLastCalledWith('/pages/order/detail', { id: 20010 })

  // A day later the group is past its time, so the tab for running groups comes up empty.
  await backend.stepTime(DAY_MS)
  await page.tap('进行中')
  await backend.settled()
  expect(page.text()).toContain('暂无拼团记录')
})

test('whoever finds a group full opens one of their own', async () => {
  const page = drawn(DetailPage, {}, `/pages/activity/groupon/detail?id=${FULL_GROUP}`)
  await backend.settled()
  for (const name of ['我要开团', '立即开团']) await page.tap(name)
  // The order data travels as a JSON string, and a null head id means no existing group is joined.
  const [, query] = vi.mocked(go).mock.lastCall ?? []
  expect(JSON.parse((query as { data: string }).data)).toMatchObject({ combinationHeadId: null })
})
