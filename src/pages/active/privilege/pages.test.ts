import { expect, test } from 'vitest'
import { drawPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import OrderDetail from './order-detail.vue'
import OrderList from './order-list.vue'

const backend = useStandIn()

test('an order whose cancellation is declined stays', async () => {
  await backend.signIn()
  const { tap, answer } = drawPage(OrderList)
  await backend.settled()
  await tap('取消订单')
  answer('dismiss')
  await backend.settled()
  expect([backend.toast(), await backend.calls('/rights/order/cancel-order')]).toEqual([undefined, []])
})

test('a refused list offers the retry, and does not say that there is none', async () => {
  await backend.signIn()
  await backend.fail('/rights/order/page', { answer: { code: 1, msg: '系统繁忙' } })
  const { screen, tap } = drawPage(OrderList)
  await backend.settled()
  expect(screen.textContent).not.toContain('暂无')
  await tap('重新加载')
  await backend.settled()
  expect(screen.querySelectorAll('article')).toHaveLength(10)
})

test('an order names all that was paid for it, in cash and in compute', async () => {
  await backend.signIn()
  const data = { id: 5, payStatus: 1, orderStatus: 100, channelPrice: 400, computeDeductPrice: 90, computeAmount: 1.5 }
  await backend.fail('/rights/order/get', { answer: { code: 0, data } })
  const { screen } = drawPage(OrderDetail, '/pages/active/privilege/order-detail?id=5')
  await backend.settled()
  expect(screen.textContent).toMatch(/现金支付¥ 4.*算力抵扣¥ 0\.9 \/ 1\.5 算力/)
})
