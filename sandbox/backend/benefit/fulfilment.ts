// What follows the payment: opening the benefit, the SMS code that some need for it, and the refund.
import dayjs from 'dayjs'
import { credit } from '../assets/book'
import { refuse } from '../core/area'
import { nextId, type World } from '../core/world'
import { refund } from '../pay/ledger'
import { change, computeOf, isBeingRefunded, returnOf, type StoredBenefitOrder } from './stored-order'

const RIGHT_CODE = '123456'
const STEP_MS = 4000
/**
 * Tested in `finish`, so such a phone fails only after payment, at the last step; the order then
 * ends as FAILED and can still be refunded.
 */
const FAILING_ACCOUNT = /4444$/
const UNREACHABLE_ACCOUNT = /9999$/
const REJECTED_REASON = '不想购买了'
/**
 * A `skuName` missing here counts as one month in `finish`.
 */
const MONTHS: Record<string, number> = { 季卡: 3, 年卡: 12 }

const phoneOf = ({ formValues }: StoredBenefitOrder) => formValues?.phone ?? ''

/** A refund that has been asked for meanwhile stops the steps. */
function after(world: World, order: StoredBenefitOrder, ms: number, step: (time: number) => void) {
  // The step is handed its due time instead of reading the clock when it runs, so its event bears
  // the planned moment.
  const time = world.now() + ms
  // The refund test runs when the step falls due, on the same order object that `change` writes
  // to. A step that is skipped is not scheduled again.
  world.at(time, () => isBeingRefunded(order) || step(time))
}

export function finish(order: StoredBenefitOrder, time: number) {
  // `change` copies keys that hold undefined as well, so passing this clears the challenge whether
  // the opening fails or succeeds.
  const challenge = undefined
  if (FAILING_ACCOUNT.test(phoneOf(order))) {
    const providerMessage = '该账号状态异常，无法开通，可申请退款。'
    return change(order, { fulfillmentStatus: 'FAILED', providerMessage, challenge }, ['充值失败', time])
  }
  // Calendar months, not a fixed number of days: a 季卡 opened on 2026-01-31 runs to 2026-04-30,
  // since dayjs falls back to the last day of a shorter month.
  const expiry = dayjs(time).add(MONTHS[order.skuName] ?? 1, 'month')
  const result = {
    providerMember: `${order.productName} ${order.skuName}`,
    providerExpiry: expiry.format('YYYY-MM-DD'),
  }
  return change(order, { fulfillmentStatus: 'SUCCEEDED', challenge, ...result }, ['权益已开通', time])
}

/**
 * An order that needs verification gets no timers here and waits for `sendCode` and `takeCode`.
 * Otherwise both steps are set at once: paid at t, it is PROCESSING at t + 4000 ms and finished at
 * t + 8000 ms.
 */
export function startFulfilment(world: World, order: StoredBenefitOrder) {
  order.fulfillmentStatus = order.verificationRequired ? 'WAITING_USER' : 'QUEUED'
  if (order.verificationRequired) return
  after(world, order, STEP_MS, time => change(order, { fulfillmentStatus: 'PROCESSING' }, ['开始充值', time]))
  after(world, order, 2 * STEP_MS, time => finish(order, time))
}

export function sendCode(world: World, order: StoredBenefitOrder) {
  const now = world.now()
  if (!order.providerEnabled) return change(order, { userReady: true }, ['用户已准备配合办理', now])
  // Only the first attempt fails, because it sets `providerState`. `userReady` stays unset, so
  // `allowedActions` still offers READY for the second attempt.
  if (UNREACHABLE_ACCOUNT.test(phoneOf(order)) && !order.providerState)
    return change(order, { providerState: 'SEND_FAILED', providerMessage: '验证码发送失败，请重新获取。' })
  // Each sending replaces the challenge with a new id and three new attempts, so an earlier id no
  // longer passes `takeCode`. In the text 13700004444 becomes 137****4444.
  const challenge = {
    id: nextId(world),
    status: 'WAITING',
    purposeText: `验证码已发送至 ${phoneOf(order).replace(/(?<=\d{3})\d{4}/, '****')}，仅用于本次开通。`,
    codeLength: RIGHT_CODE.length,
    expiresAt: now + 300_000,
    resendAvailableAt: now + 60_000,
    attemptsRemaining: 3,
  } as const
  const sent = { userReady: true, providerState: 'SENT', providerMessage: undefined, challenge }
  return change(order, sent, ['验证码已发送', now])
}

export function takeCode(world: World, order: StoredBenefitOrder, challengeId: unknown, code: string) {
  const { challenge } = order
  // Ids are compared as strings because the request may bring a number or a string. The moment of
  // expiry itself already counts as expired.
  if (!challenge || String(challenge.id) !== String(challengeId) || challenge.expiresAt <= world.now())
    refuse(1030003000, '本次验证已失效，请重新获取验证码')
  if (challenge.attemptsRemaining === 0) refuse(1030003001, '本次提交次数已用完')
  if (code !== RIGHT_CODE) {
    // The lost attempt is stored before `refuse` throws, otherwise wrong codes would cost nothing.
    // Three wrong codes take the count from 3 to 0, and a fourth submission meets the refusal
    // above, even with the right code.
    change(order, {
      challenge: { ...challenge, status: 'REJECTED', attemptsRemaining: challenge.attemptsRemaining - 1 },
    })
    refuse(1030003002, '验证码不正确，请重新输入')
  }
  const submitted = { fulfillmentStatus: 'USER_SUBMITTED', challenge: { ...challenge, status: 'SUBMITTED' } } as const
  change(order, submitted, ['验证码已提交', world.now()])
  after(world, order, STEP_MS, time => finish(order, time))
}

function payBack(world: World, order: StoredBenefitOrder, time: number) {
  const { member, payOrder, option, couponPrice } = order
  if (payOrder) refund(payOrder)
  // An order from before the stand-in's start has no pay order, and was paid from the wallet.
  const balance = payOrder ? 0 : option.cashPrice - couponPrice
  credit(world, member, { balance, ...computeOf(order) }, returnOf(order, time))
  const computeStatus = order.computeStatus === 'SETTLED' ? 'REFUNDED' : 'NONE'
  const closed = { refundStatus: 'SUCCEEDED', fulfillmentStatus: 'CLOSED', challenge: undefined } as const
  change(order, { ...closed, computeStatus }, ['退款已完成', time])
}

export function startRefund(world: World, order: StoredBenefitOrder, reason: string) {
  const [reviewed, paid] = [world.now() + STEP_MS, world.now() + 5 * STEP_MS]
  // Settled when the refund is asked for and kept for both timers below; what happens to the order
  // later does not alter the verdict.
  const isRejected = reason === REJECTED_REASON && order.fulfillmentStatus === 'SUCCEEDED'
  // REQUESTED makes `isBeingRefunded` true at once, which stops opening steps that are still due.
  // An approved refund turns to PROCESSING after 4 s and is paid back 20 s after the request; a
  // rejected one lets the member apply again.
  change(order, { refundStatus: 'REQUESTED' }, [`已申请退款：${reason}`, world.now()])
  world.at(reviewed, () =>
    isRejected
      ? change(order, { refundStatus: 'REJECTED' }, ['退款申请未通过：权益已开通，不支持无理由退款', reviewed])
      : change(order, { refundStatus: 'PROCESSING' }, ['退款申请已通过', reviewed]),
  )
  if (!isRejected) world.at(paid, () => payBack(world, order, paid))
}
