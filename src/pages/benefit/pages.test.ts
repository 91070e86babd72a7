import { expect, test, vi } from 'vitest'
import { typeInto } from '#sandbox/hands'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { order } from '@/tamsel/api/benefit'
import * as router from '@/tamsel/router'

const backend = useStandIn()
const open = await loadPages(
  backend,
  '/pages/benefit/confirm',
  '/pages/benefit/detail',
  '/pages/benefit/index',
  '/pages/benefit/order-detail',
  '/pages/benefit/order-list',
)

async function opened(url: string) {
  await backend.signIn()
  return open(url)
}

test('a keyword that is still being typed does not filter the next page', async () => {
  const { root, reachBottom } = await opened('/pages/benefit/index')
  await typeInto(root, '搜索权益', '蛋糕')
  reachBottom()
  await backend.settled()
  expect(root.querySelectorAll('.tile')).toHaveLength(24)
})

test('the variant that was chosen is the one that is bought', async () => {
  const openPage = vi.spyOn(router, 'openPage').mockResolvedValue()
  const { tap } = await opened('/pages/benefit/detail?id=2')
  await tap('季卡')
  await tap('立即购买')
  expect(openPage).toHaveBeenCalledWith('/pages/benefit/confirm', { id: '2', skuId: 22 })
  const { root } = await opened('/pages/benefit/confirm?id=2&skuId=22')
  expect(root.textContent).toMatch(/季卡.*¥26\.70/)
})

test('a tab lists only its orders', async () => {
  const { root, tap } = await opened('/pages/benefit/order-list')
  await tap('已完成')
  await backend.settled()
  const states = [...root.querySelectorAll('article')].map(({ textContent }) => textContent?.includes('权益已开通'))
  expect(states).toEqual([true, true])
})

test.each([
  [{}, '¥9.90 + 150 算力'],
  [{ refundStatus: 'FAILED' }, '退款暂未完成'],
  [{ refundStatus: 'SUCCEEDED' }, '退款已完成'],
])('the page of an order with %j reads "%s"', async (fields, words) => {
  await backend.signIn()
  const data = { ...(await order(61004)), ...fields }
  await backend.fail('/benefit/order/get', { answer: { code: 0, data } })
  const { root } = await opened('/pages/benefit/order-detail?id=61004')
  expect(root.textContent).toContain(words)
  expect(root.textContent).not.toContain('取消订单')
})
