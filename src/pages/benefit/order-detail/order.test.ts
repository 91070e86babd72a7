import { expect, onTestFinished, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { type BenefitChallenge, type BenefitOrder, createCheckout, payCheckout, resend } from '@/tamsel/api/benefit'
import { submitOrder } from '@/tamsel/api/pay/order'
import * as router from '@/tamsel/router'
import { useModalStore } from '@/tamsel/stores/modal'
import { benefitProgressText } from './progress'
import { useBenefitOrder } from './use-benefit-order'
import {
  benefitChallengeError,
  canRequestResend,
  codeChannelPending,
  readyLabel,
  resendWaitSeconds,
} from './verification'

type Order = Partial<BenefitOrder>

const backend = useStandIn()
/**
 * A paid order that waits for its member, on which the channel and resend tables lay their fields.
 */
const WAITING: Order = {
  payStatus: 'PAID',
  fulfillmentStatus: 'WAITING_USER',
  verificationRequired: true,
  userReady: true,
}

/**
 * Returns once the first read has settled, so a test can act on the order at once.
 */
async function opened(id: string) {
  await backend.signIn()
  const { result } = inPage(() => useBenefitOrder({ id }))
  await backend.settled()
  return result
}

test('a wrong code costs an attempt, and the next goes with the same number', async () => {
  const page = await opened('61009')
  await page.ready()
  // The wrong code goes first. Both sends must share one request number though their codes differ.
  for (const code of ['654321', '123456']) {
    page.code = code
    await page.submitBenefitCode()
  }
  const sent = (await backend.calls('/benefit/verification/submit')).map(({ body }) => body as { requestId: string })
  expect(sent[1]?.requestId).toBe(sent[0]?.requestId)
  expect(page.detail.data?.challenge).toMatchObject({ status: 'SUBMITTED', attemptsRemaining: 2 })
})

test('a code that was typed for one verification is not offered for the next', async () => {
  const page = await opened('61009')
  await page.ready()
  page.code = '654321'
  const { id, version, challenge } = page.detail.data as BenefitOrder
  await backend.stepTime(60_000)
  // As from the member's other phone.
  await resend({ orderId: id, version, challengeId: challenge?.id })
  // The page learns of the new verification only by this read, and has to drop the typed code when
  // the id changes.
  await page.detail.reload()
  expect(page.detail.data?.challenge?.id).not.toBe(challenge?.id)
  expect(page.code).toBe('')
})

test('another code is asked for by the verification that is open', async () => {
  const page = await opened('61009')
  await page.ready()
  // Noted before the request, to compare with the verification that was open when the member
  // asked.
  const challengeId = page.detail.data?.challenge?.id
  await backend.stepTime(60_000)
  await page.resend()
  expect(await backend.calls('/benefit/verification/resend-request')).toMatchObject([{ body: { challengeId } }])
})

test('the read after an action is not lost to a refresh that was under way', async () => {
  const page = await opened('61011')
  // Slows the refresh, so it is still under way when the payment action does its own read.
  await backend.fail('/benefit/order/get', { delayMs: 100 })
  await Promise.all([page.detail.reload(), page.resumePayment()])
  expect(page.detail.data?.allowedActions).toContain('PAY')
})

test('a refresh after the session has ended opens no login over what the member types; their own tap does', async () => {
  // Only the timeouts are faked, and Date runs on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers().restoreAllMocks())
  // Stands in for navigation, so nothing opens and each call is recorded.
  const go = vi.spyOn(router, 'go').mockResolvedValue()
  const page = await opened('61004')
  const reads = async () => (await backend.calls('/benefit/order/get')).length
  const before = await reads()
  await backend.expireTokens(true)
  for (const _refresh of [1, 2]) {
    await vi.advanceTimersByTimeAsync(16_000)
    await backend.settled()
  }
  // Proves that refreshes did go out after the session ended. Without it, the missing login could
  // just mean that nothing was asked.
  expect(await reads()).toBeGreaterThan(before)
  expect([useModalStore().auth, go.mock.calls]).toEqual(['', []])

  // The same ended session, but now by the member's own action, which does lead to the login page.
  await page.refund('充值未到账')
  await backend.settled()
  expect(go).toHaveBeenCalledWith(expect.stringContaining('/pages/index/login'))
})

test('a retry without a code channel holds up other actions, and tells a lost answer from a missing channel', async () => {
  await backend.signIn()
  const formValues = { phone: '13800138000' }
  // Makes and pays for a fresh order through the API, as this test needs one whose code channel is
  // not ready.
  const { checkoutId } = await createCheckout({ productId: 5, skuId: 51, version: 1, formValues, requestId: 'first' })
  const { id, payOrderId } = await payCheckout({ checkoutId, paymentOptionId: 1 })
  await granted(submitOrder({ id: Number(payOrderId), channelCode: 'wallet', channelExtras: {} }))
  const page = await opened(String(id))
  await page.ready()

  // Both start together: the retry is still busy when the refund is asked for, so the refund must
  // not be sent.
  await Promise.all([page.retryCodeChannel(), page.refund('验证码无法完成')])
  expect(await backend.calls('/benefit/refund/apply')).toEqual([])
  expect(backend.toast()).toBe('验证码通道尚未就绪，暂时无法发送短信')
  // Now the order cannot be read at all, and the toast must speak of the service and not of the
  // channel.
  await backend.fail('/benefit/order/get', { status: 0, times: 2 })
  await page.retryCodeChannel()
  expect(backend.toast()).toBe('服务暂不可用，请稍后重试')
})

test('an order whose cancellation is declined stays', async () => {
  const page = await opened('61011')
  // Not awaited yet, since the cancellation waits for the question that the next line dismisses.
  const asked = page.cancel()
  messages.questions[0]?.dismiss()
  await asked
  expect(await backend.calls('/benefit/order/cancel')).toEqual([])
})

test('a refund of cash and compute comes back whole, once', async () => {
  const page = await opened('61004')
  const before = await backend.control<{ balance: number; compute: string }>('assets')
  await page.refund('充值未到账')
  // The second refund is turned down with false, and the sums below show that nothing came back
  // twice.
  expect(await page.refund('充值未到账')).toBe(false)
  await backend.stepTime(60_000)
  const after = await backend.control<typeof before>('assets')
  // The compute figure comes as text, so it is made a number, and rounding removes any
  // floating-point remainder of the subtraction.
  expect([after.balance - before.balance, Math.round(Number(after.compute) - Number(before.compute))]).toEqual([
    990, 150,
  ])
})

// A provider that is not enabled is awaited only while it has left no message. After a failed send
// the button offers another only if the order allows READY.
test.each<[Order, boolean, string]>([
  [{}, true, '可以接收验证码'],
  [{ providerEnabled: false }, true, '可以接收验证码'],
  [{ providerEnabled: false, providerMessage: '人工办理' }, false, '可以接收验证码'],
  [{ providerEnabled: true }, false, '发送验证码'],
  [{ providerEnabled: true, providerState: 'SEND_FAILED' }, false, '请稍后重试'],
  [{ providerEnabled: true, providerState: 'SEND_FAILED', allowedActions: ['READY'] }, false, '重新发送验证码'],
])('with %j the channel is awaited: %s, and the button reads %s', (fields, isPending, label) => {
  const order = { ...WAITING, ...fields }
  expect([codeChannelPending(order), readyLabel(order, false)]).toEqual([isPending, label])
})

// An open refund request blocks another code, while a rejected one does not. A fulfilled order
// needs none.
test.each<[Order, boolean]>([
  [{}, true],
  [{ refundStatus: 'REQUESTED' }, false],
  [{ refundStatus: 'REJECTED' }, true],
  [{ fulfillmentStatus: 'SUCCEEDED' }, false],
])('with %j another code can be asked for: %s', (fields, mayAsk) => {
  const challenge: BenefitChallenge = { id: 1, status: 'WAITING', attemptsRemaining: 1 }
  expect(canRequestResend({ ...WAITING, providerEnabled: true, challenge, ...fields })).toBe(mayAsk)
})

test('the wait for another code is told in seconds, and ends', () => {
  const challenge: BenefitChallenge = { id: 1, status: 'WAITING', resendAvailableAt: 1_750_000_060_000 }
  // The resend opens 60,000 ms after the base time. At 59,001 ms there are 999 ms left, which
  // round up to 1 second, and at 60,000 ms the wait is 0.
  expect([0, 59_001, 60_000].map(ms => resendWaitSeconds(challenge, 1_750_000_000_000 + ms))).toEqual([60, 1, 0])
})

// The time is 1000 here, so a code that ends at 1999 has 999 ms left and already counts as
// expired. A length of 3 is refused even for three digits, and a rejected challenge takes another
// code.
test.each<[Partial<BenefitChallenge>, string, string | undefined]>([
  [{ status: 'SUBMITTED' }, '123456', '请等待工作人员发起本次验证'],
  [{ expiresAt: 1999 }, '123456', '本次验证码已过期，请申请重新发送'],
  [{ attemptsRemaining: 0 }, '123456', '本次提交次数已用完'],
  [{}, '12345a', '请输入6位数字验证码'],
  [{ codeLength: 3 }, '123', '请输入3位数字验证码'],
  [{ status: 'REJECTED' }, '123456', undefined],
])('the challenge %j meets %s with %s', (fields, code, text) => {
  const challenge: BenefitChallenge = { id: 1, status: 'WAITING', codeLength: 6, expiresAt: 9000, attemptsRemaining: 1 }
  expect(benefitChallengeError({ ...challenge, ...fields }, code, 1000)).toBe(text)
})

// A provider's message is shown until a refund is requested, whose text then takes its place.
test.each<[Order, string]>([
  [
    { payStatus: 'CLOSED', closeReason: 'USER_CANCEL', computeStatus: 'RELEASED' },
    '订单已取消，冻结的算力已退回可用余额。',
  ],
  [{ providerMessage: '排队中' }, '排队中'],
  [{ providerMessage: '排队中', refundStatus: 'REQUESTED' }, '退款申请与实际到账分开显示，请关注售后状态。'],
])('the progress of %j reads %s', (order, text) => expect(benefitProgressText(order)).toBe(text))
