import { expect, test } from 'vitest'
import { answerDialog } from '#sandbox/hands'
import { granted, useStandIn } from '#sandbox/testing'
import { getOrderDetail } from '@/tamsel/api/trade/order'
import { ORDER_ACTIONS } from './order-actions'

const backend = useStandIn()

test.each([
  ['cancel', 20012, '/trade/order/cancel'],
  ['confirm', 20008, '/trade/order/receive'],
  ['delete', 20006, '/trade/order/delete'],
] as const)('"%s" is done when only its answer was lost, not when it was refused', async (button, id, path) => {
  await backend.signIn()
  const order = await granted(getOrderDetail(id))
  async function isDone() {
    const outcome = ORDER_ACTIONS[button].perform(order)
    answerDialog('confirm')
    return outcome
  }
  await backend.fail(path, { answer: { code: 500, msg: '系统繁忙', data: null } })
  expect(await isDone()).toBe(false)
  await backend.fail(path, { drop: true })
  expect(await isDone()).toBe(true)
})
