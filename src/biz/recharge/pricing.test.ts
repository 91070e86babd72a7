/*
 * Checks the price, number and date texts of the recharge pages against tables of usual and odd
 * input.
 */
import { expect, test } from 'vitest'
import { formatRechargeDate } from './date'
import { discountedPrice, discountRateText, trimNumberText } from './pricing'

// 10.05 × 0.9 is 9.045 and rounds up to 9.05. A rate of 0, above 1 or undefined means full price.
test.each([
  [50, 0.95, 47.5, '9.5折'],
  [100, '0.985', 98.5, '9.85折'],
  [10.05, 0.9, 9.05, '9折'],
  [100, 0, 100, '10折'],
  [100, 1.2, 100, '10折'],
  [100, undefined, 100, '10折'],
  [-5, 0.95, 0, '9.5折'],
  ['many', 0.95, 0, '9.5折'],
])('%s yuan at the rate %s cost %s, which reads %s', (amount, rate, price, text) => {
  expect([discountedPrice(amount, rate), discountRateText(rate)]).toEqual([price, text])
})

test('only the zeros of a fraction are trimmed', () => {
  const values = ['10.50', '100.00', '0.050', 100, '', null, '约10.0']
  expect(values.map(value => trimNumberText(value))).toEqual(['10.5', '100', '0.05', '100', '0', '0', '约10.0'])
})

/**
 * Months count from 0, so 2 is March. The time is local, as are the texts expected from it.
 */
const TIME = new Date(2026, 2, 5, 9, 7).getTime()

// Seconds and milliseconds give the same date, and the text ending in Z is not shifted.
test.each([
  [TIME, '2026.03.05 09:07'],
  [TIME / 1000, '2026.03.05 09:07'],
  [[2026, 3, 5, 9, 7], '2026.03.05 09:07'],
  ['2026-03-05T09:07:30Z', '2026.03.05 09:07'],
  ['2026-03-05', '2026.03.05'],
  ['长期', '长期'],
  [null, ''],
])('the date %s reads "%s"', (value, text) => {
  expect(formatRechargeDate(value, '.')).toBe(text)
})
