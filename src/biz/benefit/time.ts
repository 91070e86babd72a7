/*
 * Turns the time forms of benefit records into milliseconds, display text or seconds left, where
 * an unreadable expiry counts as long past.
 */
import { formatDateText, type TimeValue, toTimestamp } from '@/tamsel/helper/date'

/** In ms; 0 for what is no time. */
export const parseBenefitTime = (value: TimeValue) => toTimestamp(value) ?? 0

export const formatBenefitTime = (value: TimeValue) => formatDateText(value) || '—'

export const secondsUntilExpiry = (challenge: { expiresAt?: TimeValue } | null | undefined, now = Date.now()) =>
  Math.max(0, Math.floor((parseBenefitTime(challenge?.expiresAt) - now) / 1000))
