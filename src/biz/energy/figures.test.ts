import { expect, test } from 'vitest'
import { compactAmount, filledPercent, rateText } from './figures'

test.each([
  [0.29, 2, '29%'],
  [0.58, 0, '58%'],
  ['0.123459', 2, '12.34%'],
  [1e-7, 6, '0.00001%'],
  [0, 2, '0%'],
  [null, 2, '--'],
  ['soon', 2, '--'],
])('the rate %s with %i digits reads %s', (rate, digits, text) => {
  expect(rateText(rate, digits)).toBe(text)
})

test.each([
  ['9999.999', 2, 2, '9,999.99'],
  [10_000, 2, 2, '1.00万'],
  [11_300, 2, 0, '1.13万'],
  ['-25999', 2, 0, '-2.59万'],
  ['19999.999999999999999999999', 2, 0, '1.99万'],
  [undefined, 2, 0, undefined],
])('%s with %i to %i digits reads %s', (value, most, least, text) => {
  expect(compactAmount(value, most, least)).toBe(text)
})

test.each([
  [29, 100, 29],
  ['250', '200', 100],
  [-1, 10, 0],
  [undefined, 10, 0],
  [5, 0, 0],
])('%s of %s fills %s percent', (part, whole, percent) => {
  expect(filledPercent(part, whole)).toBe(percent)
})
