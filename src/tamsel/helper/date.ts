import dayjs from 'dayjs'

export type TimeValue = number | string | Date | null | undefined

const PATTERN_TOKENS: Record<string, string> = { yyyy: 'YYYY', mm: 'MM', dd: 'DD', hh: 'HH', MM: 'mm', ss: 'ss' }

/** Milliseconds from a date, a date text, or a count of ms or seconds (10 digits or fewer). Nothing when it is no time. */
export function toTimestamp(value: TimeValue) {
  if (!value) return undefined
  const isCount = /^\d+$/.test(String(value))
  const time = isCount ? Number(value) * (String(value).length <= 10 ? 1000 : 1) : dayjs(value).valueOf()
  return time || undefined
}

/** In the pattern "mm" is the month and "MM" the minutes. What is no time gives the empty text. */
export function timeFormat(value: TimeValue, pattern = 'yyyy-mm-dd') {
  const time = toTimestamp(value)
  if (time === undefined) return ''
  return pattern.replace(/yyyy|mm|dd|hh|MM|ss/g, token => dayjs(time).format(PATTERN_TOKENS[token]))
}

export const formatDateText = (value: TimeValue) => timeFormat(value, 'yyyy-mm-dd hh:MM:ss')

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
