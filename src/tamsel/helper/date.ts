import dayjs from 'dayjs'
import type { BackendTime } from '../api/values'
import { textOf } from './text'

export type TimeValue = BackendTime | Date | null | undefined

const PATTERN_TOKENS: Record<string, string> = { yyyy: 'YYYY', mm: 'MM', dd: 'DD', hh: 'HH', MM: 'mm', ss: 'ss' }

/** Seconds have ten digits from 2001 to 2286; as milliseconds such a count would lie in early 1970. */
const isInSeconds = (count: number) => count >= 1e9 && count < 1e10

/** Whether a time came in words, which some areas show as they stand, whatever zone they name. */
export const isDateText = (value: unknown): value is string => typeof value === 'string' && Number.isNaN(Number(value))

/** Safari reads a text with a zone only in this form: 2026-01-02T08:05:09.123+08:00 */
const inStandardForm = (text: string) =>
  text
    .replace(/^([\d-]+) +(?=\d)/, '$1T')
    .replace(/(\.\d{3})\d+/, '$1')
    .replace(/(:\S+[+-]\d\d)(\d\d)$/, '$1:$2')

/** Milliseconds from any form in which the backend writes a time; not a number for what is none. */
export function readTime(value: unknown) {
  if (value instanceof Date) return value.getTime()
  if (isDateText(value)) return dayjs(inStandardForm(value.trim())).valueOf()
  if (Array.isArray(value)) {
    const [year, month, day, hour = 0, minute = 0, second = 0] = value
    return new Date(year, month - 1, day, hour, minute, second).getTime()
  }
  const count = textOf(value) ? Number(value) : Number.NaN
  return new Date(isInSeconds(count) ? count * 1000 : count).getTime()
}

/** The same, where 0 stands for no time either. */
export const toTimestamp = (value: TimeValue) => readTime(value) || undefined

/** In the pattern "mm" is the month and "MM" the minutes. What is no time gives the empty text. */
export function timeFormat(value: TimeValue, pattern = 'yyyy-mm-dd') {
  const time = toTimestamp(value)
  if (time === undefined) return ''
  return pattern.replace(/yyyy|mm|dd|hh|MM|ss/g, token => dayjs(time).format(PATTERN_TOKENS[token]))
}

export const formatDateText = (value: TimeValue) => timeFormat(value, 'yyyy-mm-dd hh:MM:ss')

// The backend's days and hours are those of China, wherever the phone is. There is one clock, UTC+8 all year round.

const UTC_8_MS = 8 * 3_600_000

/** What the calendar and the clock show in China: "2026-03-01 19:30:05" */
export const chinaTimeText = (time: number) => new Date(time + UTC_8_MS).toISOString().slice(0, 19).replace('T', ' ')

/** "2026-03-01" */
export const chinaDay = (time: number) => chinaTimeText(time).slice(0, 10)

/** The other way round, in ms. */
export const fromChinaTime = (text: string) => readTime(`${text}+08:00`)

const namesNoZone = (value: TimeValue) =>
  Array.isArray(value) || (isDateText(value) && !/(Z|[+-]\d\d:?\d\d)$/.test(value.trim()))

/** For records that are listed by the day. What names no zone was written in China. */
export function ledgerTimeText(value: TimeValue) {
  const time = toTimestamp(value)
  return time === undefined || namesNoZone(value) ? formatDateText(value) : chinaTimeText(time)
}

const SPANS = [
  ['year', '年'],
  ['month', '个月'],
  ['day', '天'],
  ['hour', '小时'],
  ['minute', '分钟'],
] as const

/** How long ago, in the largest whole unit: "3小时前". A time ahead of the phone's clock is "刚刚" too. */
export function timeFrom(value: TimeValue, now = Date.now()) {
  const time = toTimestamp(value)
  if (time === undefined) return ''
  for (const [unit, name] of SPANS) {
    const count = dayjs(now).diff(time, unit)
    if (count >= 1) return `${count}${name}前`
  }
  return '刚刚'
}
