/*
 * Pins the texts of amounts, durations, percentages, dates and rule durations, for the most part
 * as lists of input and expected text. Input that is no number or no time is covered along with
 * the ordinary values.
 */
import { expect, test } from 'vitest'
import {
  formatQuantumDuration,
  formatQuantumNumber,
  quantumDateTimeText,
  quantumMinutesText,
  quantumPercentText,
  quantumTimeValue,
} from './format'
import { quantumRuleDuration } from './rules'

// 199.99 without decimals reads 199 because digits are cut. The fourth value is 2^53 + 1, which
// would lose its last digit as a floating-point number.
test.each([
  ['1234567.1234567', 6, '1,234,567.123456'],
  ['12.50', 2, '12.5'],
  ['199.99', 0, '199'],
  ['9007199254740993', 0, '9,007,199,254,740,993'],
  [1e-7, 6, '0'],
  ['-1.25E+3', 6, '-1,250'],
  ['1e41', 6, '—'],
  ['12 块', 6, '—'],
  ['', 6, '—'],
  [null, 6, '—'],
])('the amount %j with %i decimals reads %s', (value, decimals, text) => {
  expect(formatQuantumNumber(value, decimals)).toBe(text)
})

// A second that has begun counts in full, so 59 001 ms reads as one minute.
test.each([
  [59_001, '01:00'],
  [3_600_000, '01:00:00'],
  [86_400_000, '1天 00:00:00'],
  [90_061_000, '1天 01:01:01'],
  [-5000, '00:00'],
  [undefined, '00:00'],
])('%s ms read %s', (ms, text) => {
  expect(formatQuantumDuration(ms)).toBe(text)
})

test('percentages are rounded, minutes are cut', () => {
  expect([0.15, '0.123456789', 0, null].map(quantumPercentText)).toEqual(['15%', '12.3457%', '0%', '—'])
  expect([90_000, 100_000, undefined].map(quantumMinutesText)).toEqual(['1.5分钟', '1.6分钟', '0分钟'])
})

test('a time that is none reads as a dash, and counts as 0', () => {
  // Both sides use local time, so the result is the same in any time zone. Month 2 of `Date` is
  // March, which the array form writes as 3.
  const seconds = new Date(2026, 2, 9, 8, 5).getTime() / 1000
  expect([seconds, [2026, 3, 9, 8, 5], '不久'].map(quantumDateTimeText)).toEqual([
    '2026-03-09 08:05',
    '2026-03-09 08:05',
    '—',
  ])
  expect(['不久', [], null].map(quantumTimeValue)).toEqual([0, 0, 0])
})

test('the rules name a duration in its largest whole unit', () => {
  // An hour and a half is no whole number of hours and reads as 90 minutes. 0 and undefined take
  // the fallback of one minute.
  const texts = [21_600_000, 5_400_000, 90_000, 1500, 0, undefined].map(ms => quantumRuleDuration(ms, 60_000))
  expect(texts).toEqual(['6 小时', '90 分钟', '90 秒', '1500 毫秒', '1 分钟', '1 分钟'])
})
