import { expect, test } from 'vitest'
import { formatCouponAmount, formatDiscountPercent } from './coupon'

test.each([
  [10_000, '100'],
  [1250, '12.5'],
  [1005, '10.05'],
  [0, '0'],
  [null, '0'],
])('%s fen is printed as "%s"', (fen, text) => expect(formatCouponAmount(fen)).toBe(text))

test.each([
  [85, '8.5'],
  [80, '8'],
])('paying %i percent is %s 折', (percent, text) => expect(formatDiscountPercent(percent)).toBe(text))
