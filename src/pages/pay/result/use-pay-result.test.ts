import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { usePayResult } from './use-pay-result'

const backend = useStandIn()

test.each([
  ['that the backend does not know', { code: 0, msg: '', data: null }, 'closed', false],
  ['that it refuses to show', { code: 500, msg: '系统繁忙', data: null }, 'unpaid', true],
])('a payment %s', async (_, answer, ending, isOpen) => {
  await backend.fail('/pay/order/get', { answer })
  const { result, isUnanswered, findOut } = inPage(() => usePayResult(7, undefined)).result
  await findOut()
  expect([result.value, isUnanswered.value]).toEqual([ending, isOpen])
})
