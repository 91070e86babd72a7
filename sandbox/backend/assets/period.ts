import { type Call, listOf } from '../core/area'
import { midnight, timeOf } from '../core/clock'

/** The times of a period, whether it comes as `createTime[0]` and `createTime[1]` or as a repeated key. */
export function periodOf(query: Call['query'], field = 'createTime') {
  const [start = query[`${field}[0]`], end = query[`${field}[1]`]] = listOf(query[field])
  // The end names a second, and all of it belongs to the period.
  return { start: start ? timeOf(start) : 0, end: end ? timeOf(end) + 999 : Number.POSITIVE_INFINITY }
}

export function createdInPeriod<Row extends { createTime: number }>(rows: readonly Row[], query: Call['query']) {
  const { start, end } = periodOf(query)
  return rows.filter(({ createTime }) => createTime >= start && createTime <= end)
}

/** How many midnights lie between a time and now: 0 for today, 1 for yesterday. */
export const daysAgo = (time: number, now: number) => (midnight(now) - midnight(time)) / 86_400_000
