import { expect, test } from 'vitest'
import { drawPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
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
