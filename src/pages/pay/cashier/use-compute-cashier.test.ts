import { beforeEach, expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import type { BenefitOrder } from '@/tamsel/api/benefit'
import { redirect } from '@/tamsel/router'
import { useComputeCashier } from './use-compute-cashier'

vi.mock('@/tamsel/router', async original => ({ ...(await original()), redirect: vi.fn() }))

const PAY = '/benefit/order/pay-compute'
const backend = useStandIn()
const compute = async () => (await backend.control<{ compute: string }>('assets')).compute

/** Opens the cashier for a benefit of 72 compute, with 100 to pay it from. */
async function openCashier() {
  await backend.control('assets', { compute: '100' })
  const { order } = await backend.control<{ order: BenefitOrder }>('createBenefitCheckout', { orderedWith: 3 })
  const { result, cover } = inPage(() => useComputeCashier(order.id))
  await backend.settled()
  return { ...result, cover }
}

beforeEach(async () => {
  vi.mocked(redirect).mockClear()
  await backend.signIn()
})

test('a payment whose answer is lost takes the compute once, and the next tap finds it done', async () => {
  const { pay } = await openCashier()
  await backend.fail(PAY, { drop: true, times: 3 })
  await Promise.all([pay(), pay()])
  expect(redirect).not.toHaveBeenCalled()

  await pay()
  expect(redirect).toHaveBeenCalledOnce()
  expect([await compute(), (await backend.calls(PAY)).length]).toEqual(['28', 3])
})

test('compute that was spent elsewhere since the page opened is missed before anything is sent', async () => {
  const { pay, button } = await openCashier()
  await backend.control('assets', { compute: '71' })
  await pay()
  expect([backend.toast(), button.value.enabled, await backend.calls(PAY)]).toEqual(['可用算力不足', false, []])
})

test('whoever leaves while their balance is looked at pays nothing', async () => {
  const { pay, cover } = await openCashier()
  const payment = pay()
  cover()
  await payment
  expect([await compute(), await backend.calls(PAY)]).toEqual(['100', []])
})
