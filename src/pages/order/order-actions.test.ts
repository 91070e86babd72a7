import { expect, test } from 'vitest'
import { answerDialog } from '#sandbox/hands'
import { granted, useStandIn } from '#sandbox/testing'
import { deleteOrder, getOrderDetail, type OrderButton } from '@/tamsel/api/trade/order'
import { ORDER_ACTIONS } from './order-actions'

const backend = useStandIn()

async function chosen(button: OrderButton, id: number) {
  await backend.signIn()
  const order = await granted(getOrderDetail(id))
  return async () => {
    const outcome = ORDER_ACTIONS[button].perform(order)
    answerDialog('confirm')
    return outcome
  }
}

test.each([
  ['cancel', 20012, '/trade/order/cancel'],
  ['confirm', 20008, '/trade/order/receive'],
  ['delete', 20006, '/trade/order/delete'],
] as const)('"%s" is done when only its answer was lost, not when it was refused', async (button, id, path) => {
  const isDone = await chosen(button, id)
  await backend.fail(path, { answer: { code: 500, msg: '系统繁忙', data: null } })
  expect(await isDone()).toBe(false)
  await backend.fail(path, { drop: true })
  expect(await isDone()).toBe(true)
})

test('what was done elsewhere is refused in the words of the backend', async () => {
  const isDone = await chosen('delete', 20006)
  await granted(deleteOrder(20006))
  expect([await isDone(), backend.toast()]).toEqual([false, '订单不存在'])
})
