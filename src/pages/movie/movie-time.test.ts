import { expect, test } from 'vitest'
import { formatMovieDateTime, formatShowTime, movieDateList } from './movie-time'

const INSTANT = Date.UTC(2026, 2, 1, 2, 30, 5)

test.each([
  [INSTANT / 1000, '2026-03-01 10:30:05'],
  [String(INSTANT), '2026-03-01 10:30:05'],
  ['2026-03-01 10:30', '2026-03-01 10:30:00'],
  ['2026-03-01T10:30:05.123456789', '2026-03-01 10:30:05'],
  ['2026-02-28T18:30:05.123456Z', '2026-03-01 02:30:05'],
  ['2026-03-01T10:30:05+0900', '2026-03-01 09:30:05'],
  ['2026-03-01', '2026-03-01 08:00:00'],
  ['2026-13-01 10:30', '时间待更新'],
  ['soon 1', '时间待更新'],
  ['', '时间待更新'],
  [null, '时间待更新'],
])('%s reads %s, in UTC+8', (value, text) => {
  expect(formatMovieDateTime(value)).toBe(text)
})

test('a show time names its day without leading zeros', () => {
  expect([formatShowTime(INSTANT), formatShowTime(INSTANT, true)]).toEqual(['10:30', '3月1日 10:30'])
})

test('dates come as texts or as items, and what is no date is dropped', () => {
  expect(movieDateList(['2026-03-02', { date: '2026-03-01' }, '明天', null])).toEqual(['2026-03-02', '2026-03-01'])
})
