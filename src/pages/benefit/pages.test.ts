import { expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { drawPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { order } from '@/tamsel/api/benefit'
import * as router from '@/tamsel/router'
import Confirm from './confirm.vue'
import Detail from './detail.vue'
import Catalogue from './index.vue'
import OrderDetail from './order-detail.vue'
import OrderList from './order-list.vue'

const backend = useStandIn()

async function opened(component: Component, url?: string) {
  await backend.signIn()
  const page = drawPage(component, url)
  await backend.settled()
  return page
}

test('a keyword that is still being typed does not filter the next page', async () => {
  const { screen, type, reachBottom } = await opened(Catalogue)
  await type('搜索权益', '蛋糕')
  reachBottom()
  await backend.settled()
  expect(screen.querySelectorAll('.tile')).toHaveLength(24)
})

test('the specification that was chosen is the one that is bought', async () => {
  const openPage = vi.spyOn(router, 'openPage').mockResolvedValue()
  const { tap } = await opened(Detail, '/pages/benefit/detail?id=2')
  await tap('季卡')
  await tap('立即购买')
  expect(openPage).toHaveBeenCalledWith('/pages/benefit/confirm', { id: '2', skuId: 22 })
  const { screen } = await opened(Confirm, '/pages/benefit/confirm?id=2&skuId=22')
  expect(screen.textContent).toMatch(/季卡.*¥26\.70/)
})

test('a tab lists only its orders', async () => {
  const { screen, tap } = await opened(OrderList)
  await tap('已完成')
  await backend.settled()
  const states = [...screen.querySelectorAll('article')].map(({ textContent }) => textContent?.includes('权益已开通'))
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
  const { screen } = await opened(OrderDetail, '/pages/benefit/order-detail?id=61004')
  expect(screen.textContent).toContain(words)
  expect(screen.textContent).not.toContain('取消订单')
})

test.each([
  ['benefits', Catalogue, '/benefit/product/page'],
  ['orders', OrderList, '/benefit/order/page'],
])('a refused list of %s offers the retry, and does not say that there is none', async (_, component, path) => {
  await backend.fail(path, { answer: { code: 1, msg: '系统繁忙' } })
  const { screen, tap } = await opened(component)
  expect(screen.textContent).not.toMatch(/暂无|还没有/)
  await tap('重新加载')
  await backend.settled()
  expect(screen.querySelector('li, article, .tile')).not.toBeNull()
})
