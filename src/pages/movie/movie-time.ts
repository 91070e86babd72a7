// A show begins at the cinema's time, wherever the phone is. So nothing here uses the phone's zone.
import type { MovieTime } from '@/tamsel/api/movie'
import { chinaTimeText, isDateText, readTime } from '@/tamsel/helper/date'
import { isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'

const DATE = /^\d{4}-(\d{2})-(\d{2})$/
const DATE_TEXT = /^\d{4}-\d{2}-\d{2}([T ]\d{2}:\d{2}(?::\d{2}(?:\.\d{1,9})?)?)?(Z|[+-]\d{2}:?\d{2})?$/
const UNKNOWN_TIME = '时间待更新'

/** A date alone begins at midnight UTC. */
function withZone(text: string) {
  const [written, clock, zone] = DATE_TEXT.exec(text) ?? []
  if (!written || zone) return written
  return clock ? `${text}+08:00` : `${text}T00:00Z`
}

/** Milliseconds; nothing for what is no time. */
export function parseMovieTime(value: MovieTime) {
  const time = readTime(isDateText(value) ? withZone(value.trim()) : value)
  return Number.isNaN(time) ? undefined : time
}

export const liesAhead = (value: MovieTime, now: number) => (parseMovieTime(value) ?? now) > now

function cinemaClock(value: MovieTime) {
  const time = parseMovieTime(value)
  if (time === undefined) return undefined
  const [date = '', clock = ''] = chinaTimeText(time).split(' ')
  return { date, clock }
}

type MovieDate = string | { date: string }

const dateTextOf = (entry: unknown) => textOf(isRecord(entry) ? entry.date : entry)

/** "2026-03-01" → "3月1日" */
export const movieDateLabel = (entry: MovieDate) =>
  dateTextOf(entry).replace(DATE, (_, month, day) => `${Number(month)}月${Number(day)}日`)

export const movieDateList = (entries: unknown) =>
  Array.isArray(entries) ? entries.map(dateTextOf).filter(date => DATE.test(date)) : []

/** "19:30", or "3月1日 19:30" */
export function formatShowTime(value: MovieTime, withDate = false) {
  const time = cinemaClock(value)
  if (!time) return UNKNOWN_TIME
  const clock = time.clock.slice(0, 5)
  return withDate ? `${movieDateLabel(time.date)} ${clock}` : clock
}

export function formatMovieDateTime(value: MovieTime) {
  const time = cinemaClock(value)
  return time ? `${time.date} ${time.clock}` : UNKNOWN_TIME
}
