import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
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
