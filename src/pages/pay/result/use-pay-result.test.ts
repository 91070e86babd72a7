import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { PayOrderStatus } from '@/tamsel/api/pay/order'
import { useModalStore } from '@/tamsel/stores/modal'
import { usePayResult } from './use-pay-result'

const backend = useStandIn()

test.each([
  ['the backend does not know', 'closed', false, { code: 0, msg: '', data: null }],
  ['it fails to look up', 'unpaid', true, { code: 500, msg: '系统繁忙', data: null }],
])('a payment that %s is %s, and counts as unanswered: %s', async (_, ending, isOpen, answer) => {
  await backend.fail('/pay/order/get', { answer })
  const { result, isUnanswered, findOut } = inPage(() => usePayResult(7, undefined)).result
  await findOut()
  expect([result.value, isUnanswered.value]).toEqual([ending, isOpen])
})

test('without a member the result is asked for once, and again when they are back', async () => {
  const { result, rests, findOut } = inPage(() => usePayResult(7, undefined)).result
  const queries = async () => (await backend.calls('/pay/order/get')).length
  await findOut()
  await findOut()
  expect([await queries(), rests.value, useModalStore().auth]).toEqual([1, true, 'smsLogin'])

  await backend.fail('/pay/order/get', { answer: { code: 0, msg: '', data: { status: PayOrderStatus.PAID } } })
  await backend.signIn()
  await backend.settled()
  expect([await queries(), rests.value, result.value]).toEqual([2, false, 'paid'])
})
