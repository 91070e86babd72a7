import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PayOrderTerms } from '#sandbox/backend/pay/ledger'
import { inPage } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import type { PayOrder, PayOrderType } from '@/tamsel/api/pay/order'
import { undecidedOrders } from '@/tamsel/platform/pay'
import { redirect } from '@/tamsel/router'
import { useModalStore } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { methodNotes } from './methods'
import { cashDue, transferAmount } from './payment-plan'
import { useOrderCashier } from './use-order-cashier'

vi.mock('@/tamsel/router', async original => ({ ...(await original()), redirect: vi.fn() }))

const SUBMIT = '/pay/order/submit'
const READ = '/pay/order/get'
const PROOF = '/pay/order/personal-qr/submit-proof'
const MINUTE = 60_000
const CANCELLED = { ok: false, reason: '[paymentAlipay:62001]user cancel' }

const backend = useStandIn()
const phone = useSimulatedPhone()
const balance = async () => (await backend.control<{ balance: number }>('assets')).balance

/** Opens the cashier for an order of ￥50.00, of the mall if not said otherwise, that can be paid for half an hour. */
async function openCashier(payment: string, { orderType = 11, ...terms }: Partial<PayOrderTerms> = {}) {
  const order = await backend.control<PayOrder>('createPayOrder', { merchantOrderId: 20012, orderType, ...terms })
  const page = inPage(() => useOrderCashier({ id: order.id, orderType: String(orderType) as PayOrderType }))
  await backend.settled()
  page.result.choice.payment = payment
  return { ...page, id: order.id, cashier: page.result }
}

/** On a busy machine answers take a while. */
const until = <Value>(condition: () => Value) => vi.waitUntil(condition, { timeout: 10_000 })

async function nextPoll() {
  await vi.advanceTimersByTimeAsync(2000)
  await backend.settled()
}

/** Presses the pay button and agrees to what is asked. */
async function payAndConfirm({ pay }: ReturnType<typeof useOrderCashier>) {
  const payment = pay()
  const question = await until(() => messages.questions[0])
  if (question.kind === 'modal') question.confirm('')
  await payment
}

beforeEach(async () => {
  vi.mocked(redirect).mockClear()
  await backend.signIn()
  await backend.control('assets', { balance: 10_000 })
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] })
})

afterEach(() => {
  undecidedOrders.clear()
  vi.runOnlyPendingTimers()
  vi.useRealTimers()
})

test.each([
  ['paid', { ok: true }, 'paid', 1],
  ['cancelled', CANCELLED, 'expired', 0],
])('an order that expires while Alipay is open and is %s there', async (_, answer, status, moves) => {
  phone.script('requestPayment', { answer, delayMs: 31 * MINUTE })
  const { cashier } = await openCashier('alipay_app')
  const payment = cashier.pay()
  await until(() => phone.calls('requestPayment').length > 0)
  await vi.advanceTimersByTimeAsync(30 * MINUTE)
  expect(cashier.payStatus.value).toBe('expired')

  await vi.advanceTimersByTimeAsync(MINUTE)
  await payment
  expect(cashier.payStatus.value).toBe(status)
  expect(redirect).toHaveBeenCalledTimes(moves)

  await cashier.pay()
  expect(await backend.calls(SUBMIT)).toHaveLength(1)
})

test('a submission whose answer is lost takes the money once, and the payment is found by itself', async () => {
  const { cashier } = await openCashier('wallet')
  await backend.fail(SUBMIT, { drop: true })
  await backend.fail(READ, { status: 500 })
  await payAndConfirm(cashier)
  expect([backend.toast(), cashier.payStatus.value]).toEqual(['支付结果待确认，请勿重复支付', 'payable'])

  await until(() => vi.mocked(redirect).mock.calls.length > 0)
  expect(redirect).toHaveBeenCalledExactlyOnceWith('/pages/order/detail', { id: '20012' })
  expect([cashier.payStatus.value, await balance()]).toEqual(['paid', 5000])
})

test('a payment over a session that has ended sent nothing, so it is not in doubt and can be made again', async () => {
  const { cashier } = await openCashier('wallet')
  await backend.expireTokens(true)
  await payAndConfirm(cashier)
  expect([backend.toast(), useModalStore().auth]).toEqual([undefined, 'smsLogin'])
  await backend.signIn()
  await useUserStore().getWallet()
  await payAndConfirm(cashier)
  expect([cashier.payStatus.value, await balance()]).toEqual(['paid', 5000])
})

test('a return after the session has ended asks nobody to sign in, and leaves the order as it was', async () => {
  const { cashier, cover, uncover } = await openCashier('wallet')
  cover()
  await backend.expireTokens(true)
  uncover()
  await backend.settled()
  expect([backend.toast(), useModalStore().auth, cashier.payStatus.value]).toEqual([undefined, '', 'payable'])
})

test('a refused proof makes room for another, whose approval pays the order', async () => {
  const { cashier } = await openCashier('personal_qr')
  async function prove(picture: string) {
    cashier.proof.takePicture(picture)
    expect(cashier.button.value).toEqual({ label: '我已付款，提交审核', enabled: true })
    await payAndConfirm(cashier)
    expect(cashier.button.value).toEqual({ label: '已提交，等待审核', enabled: false })
  }

  await prove('first.png')
  await backend.control('refuseProof')
  await nextPoll()
  await prove('second.png')
  await backend.control('approveProof')
  await nextPoll()

  const proofs = (await backend.calls(PROOF)).map(({ body }) => body)
  expect(proofs).toMatchObject([{ paymentProofUrl: 'first.png' }, { paymentProofUrl: 'second.png' }])
  expect(cashier.payStatus.value).toBe('paid')
  expect(redirect).toHaveBeenCalledOnce()
})

test('a proof that never arrived keeps its picture for the next try; one whose answer is lost is under review', async () => {
  const { cashier } = await openCashier('personal_qr')
  cashier.proof.takePicture('proof.png')
  await backend.fail(PROOF, { status: 0 })
  await payAndConfirm(cashier)
  expect([backend.toast(), cashier.proof.pictureUrl]).toEqual(['提交审核失败，请稍后重试', 'proof.png'])
  await backend.fail(PROOF, { drop: true })
  await payAndConfirm(cashier)
  expect(cashier.button.value.label).toBe('已提交，等待审核')
})

test('a transfer is asked for at the amount by which the channel will know it', async () => {
  const { cashier } = await openCashier('personal_qr')
  cashier.proof.takePicture('proof.png')
  await backend.fail(SUBMIT, { answer: { code: 0, data: { status: 0, channelPrice: 4997 } } })
  await backend.fail(PROOF, { status: 500 })
  await payAndConfirm(cashier)
  expect(transferAmount(cashier.choice.current, cashier.proof.config.payAmount)).toBe(4997)
})

test.each([
  ['personal_qr', 'personal_qr'],
  // With how much compute, only the payer knows.
  ['compute_personal_qr', ''],
  ['wallet', 'alipay_app'],
])('whoever chose %s last, and finds the app started anew, comes back to %j', async (chosen, expected) => {
  const { id, cashier } = await openCashier('', { computeComboMaxRate: 50 })
  for (const method of ['personal_qr', chosen]) cashier.choice.choose(method)
  async function reopen() {
    const page = inPage(() => useOrderCashier({ id, orderType: 11 }))
    await backend.settled()
    return { ...page, payment: page.result.choice.payment }
  }
  await backend.fail('/pay/order/personal-qr/config', { status: 500 })
  expect((await reopen()).payment, 'without the code for a transfer').toBe(chosen === 'wallet' ? expected : '')
  const { payment, close } = await reopen()
  expect(payment).toBe(expected)
  close()
  expect((await reopen()).payment, 'after the cashier was left').toBe('alipay_app')
})

test('an order that was closed before its time can no longer be paid', async () => {
  const data = { id: 1, price: 5000, status: 30, expireTime: Date.now() + 30 * MINUTE }
  await backend.fail(READ, { answer: { code: 0, data } })
  expect((await openCashier('wallet')).cashier.payStatus.value).toBe('expired')
})

test.each([
  ['ahead', -MINUTE],
  ['behind', 59 * MINUTE],
])('a phone whose clock is half an hour %s has the time to pay that the backend names', async (_, expiresInMs) => {
  const data = { id: 1, price: 5000, status: 0, cancelTime: 29 * 60, expireTime: Date.now() + expiresInMs }
  await backend.fail(READ, { answer: { code: 0, data } })
  const { cashier } = await openCashier('wallet')
  await vi.advanceTimersByTimeAsync(28 * MINUTE)
  expect(cashier.payStatus.value).toBe('payable')
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(cashier.payStatus.value).toBe('expired')
})

test.each([
  ['lies ahead', MINUTE, 'payable'],
  ['has passed', -MINUTE, 'expired'],
  ['is not named', undefined, 'expired'],
])('an unpaid order with 0 seconds left whose end %s', async (_, endsInMs, state) => {
  const data = { id: 1, price: 5000, status: 0, cancelTime: 0, expireTime: endsInMs && Date.now() + endsInMs }
  await backend.fail(READ, { answer: { code: 0, data } })
  expect((await openCashier('wallet')).cashier.payStatus.value).toBe(state)
})

test('whoever is back from a top-up can pay from it, and keeps what they had chosen', async () => {
  await backend.control('assets', { balance: 0, compute: '0' })
  const { cashier, cover, uncover } = await openCashier('wallet')
  expect([cashier.button.value.enabled, cashier.balances.availableCompute]).toEqual([false, '0'])
  cover()
  await backend.control('assets', { balance: 5000, compute: '7' })
  uncover()
  expect(cashier.balances.isLoading).toBe(false)
  await backend.settled()
  expect([cashier.button.value.enabled, cashier.choice.payment]).toEqual([true, 'wallet'])
  expect([cashier.balances.availableCompute, cashier.choice.overview?.availableCompute]).toEqual(['7', '7'])
})

test.each([
  ['closed', 30, '订单已关闭，请重新发起', 'expired'],
  ['paid', 10, undefined, 'paid'],
])('an order that was %s elsewhere is noticed on the return', async (_, status, text, state) => {
  const { cashier, cover, uncover, id } = await openCashier('wallet')
  cover()
  await backend.fail(READ, { answer: { code: 0, data: { id, price: 5000, status } } })
  uncover()
  await backend.settled()
  expect([backend.toast(), cashier.payStatus.value]).toEqual([text, state])
  await nextPoll()
  await nextPoll()
  expect(await backend.calls(READ)).toHaveLength(2)
})

test.each([
  ['beans', 'alipay_app', 11, 4000],
  ['compute', 'compute_alipay', 4, 4500],
])('%s set aside by an unfinished payment still counts for its order', async (_, payment, orderType, due) => {
  await backend.control('assets', { beans: 1000, compute: '5' })
  phone.script('requestPayment', { answer: CANCELLED })
  const { cashier, cover, uncover } = await openCashier(payment, { orderType, computeComboMaxDeductPrice: 1000 })
  cashier.choice.beanDeduct = { mode: 'max', fen: cashier.choice.beans.usable }
  await cashier.pay()
  cover()
  uncover()
  await backend.settled()
  expect([cashier.choice.current.method?.value, cashDue(cashier.choice.current)]).toEqual([payment, due])
})

test('the return shows a new price, and the time left although the clock was put forward', async () => {
  const { cashier, cover, uncover, id } = await openCashier('wallet')
  cover()
  await backend.fail(READ, { answer: { code: 0, data: { id, price: 4000, status: 0, cancelTime: 29 * 60 } } })
  vi.setSystemTime(Date.now() + 31 * MINUTE)
  uncover()
  await backend.settled()
  expect([cashier.payStatus.value, cashDue(cashier.choice.current)]).toEqual(['payable', 4000])
  expect(cashier.closing.remaining.value).toMatchObject({ minutes: 29, seconds: 0 })
})

test.each([
  [
    'the amount that its channel names',
    { answer: { code: 0, data: { qrCodeUrl: 'code.png', payAmount: 3997 } } },
    3997,
  ],
  ['the price itself if the channel names none', { status: 500 }, 4000],
])('a transfer whose price changes under the eyes of the payer is asked for at %s', async (_, latest, amount) => {
  const CONFIG = '/pay/order/personal-qr/config'
  await backend.fail(CONFIG, { answer: { code: 0, data: { qrCodeUrl: 'code.png', payAmount: 4997 } } })
  const { cashier, id } = await openCashier('personal_qr')
  await backend.settled()
  const asked = () => transferAmount(cashier.choice.current, cashier.proof.config.payAmount)
  expect(asked()).toBe(4997)
  await backend.fail(READ, { answer: { code: 0, data: { id, price: 4000, status: 0 } } })
  await backend.fail(CONFIG, latest)
  await nextPoll()
  expect([asked(), cashier.proof.config.qrCodeUrl]).toEqual([amount, 'code.png'])
})

test('an order that was paid elsewhere is not left under the question whether to pay it', async () => {
  const { cashier, cover, uncover, id } = await openCashier('wallet')
  const payment = cashier.pay()
  const question = await until(() => messages.questions[0])
  cover()
  await backend.fail(READ, { answer: { code: 0, data: { id, price: 5000, status: 10 } } })
  uncover()
  await backend.settled()
  expect(redirect).not.toHaveBeenCalled()
  question.dismiss()
  await payment
  await backend.settled()
  expect([cashier.payStatus.value, await backend.calls(SUBMIT)]).toEqual(['paid', []])
  expect(redirect).toHaveBeenCalledOnce()
})

test('what compute has left to transfer is not asked for as the whole price afterwards', async () => {
  const { cashier } = await openCashier('compute_personal_qr')
  cashier.proof.takePicture('proof.png')
  await backend.fail(PROOF, { status: 500 })
  await payAndConfirm(cashier)
  expect((await backend.calls(SUBMIT)).at(-1)?.body).toMatchObject({ useCompute: true })

  cashier.choice.payment = 'personal_qr'
  expect(transferAmount(cashier.choice.current, cashier.proof.config.payAmount)).toBe(5000)
})

test('a wallet top-up that is paid in Alipay by two taps leads on once, although the page asks for it too', async () => {
  phone.script('requestPayment', { answer: { ok: true }, delayMs: 10_000 })
  const { cashier } = await openCashier('alipay_app', { orderType: 20 })
  const payment = Promise.all([cashier.pay(), cashier.pay()])
  await until(() => phone.calls('requestPayment').length > 0)
  await backend.control('payerPays')
  await nextPoll()
  await nextPoll()
  await vi.advanceTimersByTimeAsync(10_000)
  await payment
  expect(cashier.payStatus.value).toBe('paid')
  expect(await backend.calls(SUBMIT)).toHaveLength(1)
  expect(redirect).toHaveBeenCalledOnce()
})

test('a wallet that did not load is not called empty, and pays as soon as it is known', async () => {
  await backend.fail('/pay/wallet/get', { status: 500 })
  const { cashier } = await openCashier('wallet')
  const notes = () =>
    cashier.choice.current.methods
      .filter(({ value }) => value === 'wallet')
      .flatMap(method => methodNotes(method, cashier.balances))
  expect([notes(), cashier.choice.isIncomplete]).toEqual([['余额: 暂未获取'], true])

  await useUserStore().getWallet()
  expect([notes(), cashier.choice.isIncomplete]).toEqual([['余额: 100.00元'], false])
  expect(cashier.button.value.enabled).toBe(true)
})

test('beans are not the member’s points, and are settled by the pay app that named their terms', async () => {
  await backend.control('assets', { beans: 300 })
  const data = { appId: 9, channelList: ['wallet'] }
  await backend.fail('/pay/channel/get-enable-code-list', { answer: { code: 0, data } })
  const { balances, choice } = (await openCashier('wallet')).cashier
  expect(balances.beans).toBe(300)
  expect(['plimbit', 'wallet'].map(choice.appIdFor)).toEqual([9, 1])
})

test('a transfer in review is not paid again because its code did not load', async () => {
  const { cashier, id } = await openCashier('personal_qr')
  cashier.proof.takePicture('proof.png')
  await payAndConfirm(cashier)

  await backend.fail('/pay/order/personal-qr/config', { status: 500 })
  const { result: opened } = inPage(() => useOrderCashier({ id, orderType: '11' }))
  await backend.settled()
  expect(opened.choice).toMatchObject({ payment: '', isIncomplete: true })

  await opened.load()
  expect(opened.choice).toMatchObject({ payment: 'personal_qr', isIncomplete: false })
  expect(opened.button.value.label).toBe('已提交，等待审核')
})

test('whoever goes elsewhere while the wallet asks has paid nothing, and is not moved', async () => {
  const { cashier, cover } = await openCashier('wallet')
  const payment = cashier.pay()
  const question = await until(() => messages.questions[0])
  cover()
  if (question.kind === 'modal') question.confirm('')
  await payment
  expect([await balance(), await backend.calls(SUBMIT)]).toEqual([10_000, []])
  expect(redirect).not.toHaveBeenCalled()
})

test('a session that ends while the cashier loads costs no way to pay once its member is back', async () => {
  const order = await backend.control<PayOrder>('createPayOrder', { merchantOrderId: 20012 })
  await backend.fail(READ, { delayMs: 50 })
  const { result: cashier } = inPage(() => useOrderCashier({ id: order.id, orderType: '11' }))
  await until(async () => (await backend.calls(READ)).length)
  await backend.expireTokens(true)
  await vi.advanceTimersByTimeAsync(50)
  await backend.settled()
  const offered = () => cashier.choice.current.methods.map(({ value }) => value)
  expect([cashier.payStatus.value, offered()]).toEqual(['payable', expect.not.arrayContaining(['personal_qr'])])

  await backend.signIn()
  await backend.settled()
  expect(offered()).toEqual(expect.arrayContaining(['personal_qr', 'compute_alipay']))
})

test('once Alipay has left a payment undecided, the next one is asked about', async () => {
  phone.script('requestPayment', { answer: { ok: false, reason: '[paymentAlipay:8000]' } })
  const { cashier } = await openCashier('alipay_app')
  await cashier.pay()
  await nextPoll()
  const second = cashier.pay()
  const question = await until(() => messages.questions[0])
  expect(question).toMatchObject({ options: { title: '支付结果待确认' } })
  if (question.kind === 'modal') question.dismiss()
  await second
  expect(await backend.calls(SUBMIT)).toHaveLength(1)
})
