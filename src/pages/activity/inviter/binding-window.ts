// The time in which a new member may choose their inviter, and what the dialog says of it.
import { INVITER_STATUS, type InviterStatus } from '@/tamsel/api/member/user'
import { padTwoDigits, splitDuration } from '@/tamsel/composables/use-countdown'
import { whole } from '@/tamsel/helper/number'

const DEFAULT_WINDOW_SECONDS = 72 * 3600

export const WINDOW_OVER = '绑定时间已结束'

/** An empty value is no time left; a missing or unreadable one is the whole window. */
export const windowSeconds = (value: unknown) =>
  Number.isFinite(Number(value)) ? whole(value) : DEFAULT_WINDOW_SECONDS

export const isBound = (status: InviterStatus | undefined) => status?.status === INVITER_STATUS.BOUND

export const isExpired = (status: InviterStatus | undefined) => status?.status === INVITER_STATUS.EXPIRED

export const inviterEntryVisible = (status: InviterStatus | undefined, secondsLeft: number) =>
  isBound(status) || (!isExpired(status) && Number(status?.remainingSeconds) > 0 && secondsLeft > 0)

/** The hours go beyond 24: "72:00:00". */
export function countdownText(secondsLeft: number) {
  const { hours, minutes, seconds } = splitDuration(secondsLeft * 1000)
  return [hours, minutes, seconds].map(padTwoDigits).join(':')
}
