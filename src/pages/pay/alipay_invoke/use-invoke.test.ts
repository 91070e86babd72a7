import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { useInvoke } from './use-invoke'

const READ = '/pay/order/get'

const backend = useStandIn()
useSimulatedPhone()

test('a late answer from before the payment does not call it unpaid', async () => {
  await backend.signIn()
  const { id } = await backend.control<{ id: number }>('createPayOrder')
  const { outcome, check } = inPage(() => useInvoke({ id: String(id) })).result
  await backend.settled()
  await backend.fail(READ, { answer: { code: 0, data: { id, price: 5000, status: 0 } }, delayMs: 100 })
  const late = check()
  await backend.control('payerPays')
  await check()
  await late
  expect(outcome.value).toBe('paid')
})
