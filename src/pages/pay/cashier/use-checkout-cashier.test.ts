import { beforeEach, expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import type { BenefitOrder } from '@/tamsel/api/benefit'
import { redirect } from '@/tamsel/router'
import { useCheckoutCashier } from './use-checkout-cashier'

vi.mock('@/tamsel/router', async original => ({ ...(await original()), redirect: vi.fn() }))

const QUOTE = '/benefit/checkout/quote'
const PLACE = '/benefit/checkout/pay'
const BY_WALLET = 'benefit-option:1:wallet'
const BY_WALLET_AND_COMPUTE = 'benefit-option:2:wallet'
const BY_COMPUTE = 'benefit-option:3'
const COUPON = 704
const ASSETS = { balance: 10_000, beans: 0, compute: '100' }

const backend = useStandIn()
useSimulatedPhone()

async function openCheckout() {
  const { checkoutId } = await backend.control<{ checkoutId: number }>('createBenefitCheckout')
  const cashier = inPage(() => useCheckoutCashier(checkoutId)).result
  await backend.settled()
  return cashier
}

beforeEach(async () => {
  vi.mocked(redirect).mockClear()
  await backend.signIn()
  await backend.control('assets', ASSETS)
})

test('a quote that comes late changes neither the choice nor its price', async () => {
  const { choice, button } = await openCheckout()
  await backend.fail(QUOTE, { delayMs: 100 })
  const late = choice.choose(BY_COMPUTE)
  await choice.choose(BY_WALLET_AND_COMPUTE)
  await late
  expect(choice.method).toMatchObject({ value: BY_WALLET_AND_COMPUTE, cashPrice: 4800, computeAmount: '20.5' })
  expect([choice.quote?.paymentOptionId, button.value.enabled]).toEqual([2, true])
})

test('a coupon goes with the option that it was chosen for, and with a quote that does not grant it', async () => {
  const { choice } = await openCheckout()
  await choice.choose(BY_WALLET)
  await choice.chooseCoupon(COUPON)
  expect([choice.couponId, choice.method?.cashPrice]).toEqual([COUPON, 6300])
  await choice.choose(BY_WALLET_AND_COMPUTE)
  expect([choice.couponId, choice.method?.cashPrice]).toEqual([null, 4800])

  const refused = { paymentOptionId: 2, baseCashPrice: 4800, cashPrice: 4800, computeAmount: '20.5' }
  await backend.fail(QUOTE, { answer: { code: 0, data: refused } })
  await choice.chooseCoupon(COUPON)
  expect(choice.couponId).toBeNull()
})

test('nothing is paid while a coupon is being priced', async () => {
  const { choice, pay } = await openCheckout()
  await backend.fail(QUOTE, { delayMs: 100 })
  const quote = choice.chooseCoupon(COUPON)
  await pay()
  await quote
  expect(await backend.calls(PLACE)).toEqual([])
})

test('a checkout that is opened after it was ordered leads to its order, which may be paid', async () => {
  const { checkoutId, order } = await backend.control<{ checkoutId: number; order: BenefitOrder }>(
    'createBenefitCheckout',
    { orderedWith: 1 },
  )
  inPage(() => useCheckoutCashier(checkoutId))
  await backend.settled()
  expect(vi.mocked(redirect).mock.calls).toEqual([['/pages/benefit/order-detail', { id: order.id }]])
})

test('an order whose answer is lost locks its option and coupon, and is paid once', async () => {
  const { choice, pay } = await openCheckout()
  await choice.choose(BY_WALLET)
  await choice.chooseCoupon(COUPON)
  await backend.fail(PLACE, { drop: true })
  await Promise.all([pay(), pay()])
  expect(await backend.calls(PLACE)).toHaveLength(1)
  expect(backend.toast()).toBe('服务暂不可用，请稍后重试')

  expect(choice.methods.filter(({ disabled }) => !disabled).map(({ optionId }) => optionId)).toEqual([1, 1])
  expect([choice.couponId, choice.method]).toMatchObject([COUPON, { value: BY_WALLET, cashPrice: 6300 }])

  const payment = pay()
  const question = await vi.waitUntil(() => messages.questions[0], { timeout: 10_000 })
  if (question.kind === 'modal') question.confirm('')
  await payment
  expect(await backend.control('assets')).toEqual({ ...ASSETS, balance: 3700 })
})

test.each([
  ['never arrived is locked to its option and coupon too', { status: 0 }, [1, null]],
  ['was refused can be placed otherwise', { answer: { code: 1, msg: '库存不足' } }, [undefined, COUPON]],
])('an order that %s', async (_, fault, left) => {
  const { choice, pay } = await openCheckout()
  await backend.fail(PLACE, fault)
  await pay()
  await choice.chooseCoupon(COUPON)
  expect([choice.lockedOptionId, choice.couponId]).toEqual(left)
})

test('compute that was spent elsewhere refuses the order, and leaves the options that can still be paid', async () => {
  const { balances, choice, button, pay } = await openCheckout()
  await choice.choose(BY_WALLET_AND_COMPUTE)
  await backend.control('assets', { compute: '5' })
  await pay()
  expect([backend.toast(), balances.availableCompute, choice.method]).toEqual(['可用算力不足', '5', undefined])

  await choice.choose(BY_WALLET)
  expect([choice.method?.cashPrice, button.value.enabled]).toEqual([6800, true])
})

test('a coupon that is refused gives way to the price without it', async () => {
  const { choice, button, pay } = await openCheckout()
  await choice.choose(BY_WALLET)
  await choice.chooseCoupon(COUPON)
  const refusal = { answer: { code: 1013005003, msg: '优惠券不可用' } }
  await backend.fail(PLACE, refusal)
  await backend.fail(QUOTE, refusal)
  await pay()
  expect([choice.couponId, choice.method?.cashPrice, button.value.enabled]).toEqual([null, 6800, true])
})

test('a session that has ended leaves no payment in doubt, and the choice as it was', async () => {
  const { choice, payStatus, pay } = await openCheckout()
  await choice.choose(BY_WALLET)
  await backend.expireTokens(true)
  await pay()
  expect([backend.toast(), payStatus.value, choice.lockedOptionId, choice.method?.value]).toEqual([
    undefined,
    'payable',
    undefined,
    BY_WALLET,
  ])
})

test('an order whose answer was lost stays locked when the next try finds the session ended', async () => {
  const { choice, pay } = await openCheckout()
  await choice.choose(BY_WALLET)
  await backend.fail(PLACE, { drop: true })
  await pay()
  await backend.expireTokens(true)
  await pay()
  expect(choice.lockedOptionId).toBe(1)
})
