// Some benefits open only after the member has relayed an SMS code. These tell which step of that an order is at.
import { refundStatusOf } from '@/biz/benefit/order-texts'
import { benefitActionAllowed } from '@/biz/benefit/payment'
import { parseBenefitTime, secondsUntilExpiry } from '@/biz/benefit/time'
import type { BenefitChallenge, BenefitOrder } from '@/tamsel/api/benefit'

type Order = Partial<BenefitOrder>

const isOneOf = (value: string | undefined, ...values: string[]) => values.includes(value ?? '')
const isPaidAndKept = (order: Order) => order.payStatus === 'PAID' && isOneOf(refundStatusOf(order), 'NONE', 'REJECTED')

/** The channel has failed to send the code, and waits to be asked again. */
export const waitingForCode = (order: Order) =>
  !!order.providerEnabled &&
  order.providerState === 'SEND_FAILED' &&
  order.fulfillmentStatus === 'WAITING_USER' &&
  isPaidAndKept(order)

/** The member is ready and no channel is. One that is switched off and says why is not waited for. */
export function codeChannelPending(order: Order) {
  const { providerEnabled, providerMessage, verificationRequired, userReady, challenge, fulfillmentStatus } = order
  if (providerEnabled || (providerEnabled === false && providerMessage) || challenge) return false
  const isOpen = isOneOf(fulfillmentStatus, 'QUEUED', 'PROCESSING', 'WAITING_USER')
  return !!verificationRequired && !!userReady && isOpen && isPaidAndKept(order)
}

export const canRequestResend = (order: Order) =>
  benefitActionAllowed(order, 'REQUEST_RESEND') ||
  (!!order.providerEnabled &&
    isPaidAndKept(order) &&
    isOneOf(order.challenge?.status, 'WAITING', 'REJECTED', 'EXPIRED') &&
    !isOneOf(order.fulfillmentStatus, 'SUCCEEDED', 'FAILED', 'PROCESSING', 'REVIEW_REQUIRED', 'CLOSED'))

export const resendWaitSeconds = ({ resendAvailableAt }: BenefitChallenge, now: number) =>
  Math.max(0, Math.ceil((parseBenefitTime(resendAvailableAt) - now) / 1000))

export function readyLabel(order: Order, isBusy: boolean) {
  if (!order.providerEnabled) return '可以接收验证码'
  if (isBusy) return '发送中…'
  if (!waitingForCode(order)) return '发送验证码'
  return benefitActionAllowed(order, 'READY') ? '重新发送验证码' : '请稍后重试'
}

export const codeLengthOf = ({ codeLength }: BenefitChallenge) => Number(codeLength) || 6

/** Why this code cannot be sent; nothing when it can. */
export function benefitChallengeError(challenge: BenefitChallenge | null | undefined, code: string, now = Date.now()) {
  if (!challenge || !isOneOf(challenge.status, 'WAITING', 'REJECTED')) return '请等待工作人员发起本次验证'
  if (secondsUntilExpiry(challenge, now) === 0) return '本次验证码已过期，请申请重新发送'
  if (Number(challenge.attemptsRemaining) <= 0) return '本次提交次数已用完'
  const length = codeLengthOf(challenge)
  const fits = length >= 4 && length <= 12 && code.length === length && /^\d+$/.test(code)
  return fits ? undefined : `请输入${length}位数字验证码`
}
