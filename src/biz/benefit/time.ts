import dayjs from 'dayjs'
import { textOf } from '@/tamsel/helper/text'

const LOCAL_TIME = /^(\d{4})-(\d{2})-(\d{2})(?:[T ](\d{2}):(\d{2})(?::(\d{2})(?:\.\d+)?)?)?$/

const localTime = ([year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0]: number[]) =>
  new Date(year, month - 1, day, hour, minute, second).getTime()

/** Milliseconds from any form in which the backend writes a time; 0 for none, and not a number for nonsense. */
export function parseBenefitTime(value: unknown) {
  if (value instanceof Date) return value.getTime()
  if (Array.isArray(value)) return localTime(value.map(Number))
  if (typeof value === 'number') return value
  const text = textOf(value)
  if (!text) return 0
  if (/^(\d{10}|\d{13})$/.test(text)) return Number(text) * (text.length === 10 ? 1000 : 1)
  const parts = LOCAL_TIME.exec(text)?.slice(1)
  return parts ? localTime(parts.map(part => Number(part ?? 0))) : Date.parse(text)
}

export function formatBenefitTime(value: unknown) {
  const time = parseBenefitTime(value)
  return Number.isFinite(time) && time > 0 ? dayjs(time).format('YYYY-MM-DD HH:mm:ss') : '—'
}

export const secondsUntilExpiry = (challenge: { expiresAt?: unknown } | null | undefined, now = Date.now()) =>
  Math.max(0, Math.floor((parseBenefitTime(challenge?.expiresAt) - now) / 1000) || 0)
