/*
 * Checks how the price fields of a SKU, option or order become one normalized price. The first
 * table holds readable prices and compares the whole result; the second holds prices that must be
 * refused rather than read as free.
 */
import { expect, test } from 'vitest'
import type { BenefitPriceFields } from '@/tamsel/api/benefit'
import { normalizeBenefitPrice } from './price'

// Trailing zeros go only from the fraction: '12.500' becomes '12.5' and '100.00' becomes '100',
// not '1'. A `cashPrice` of 0 is a real amount, so it wins over the legacy 990.
test.each<[string, BenefitPriceFields, number, string, boolean]>([
  ['a legacy SKU', { price: 990 }, 990, '0', false],
  ['a cash price of 0 before the legacy price', { price: 990, cashPrice: 0, computeAmount: 150 }, 0, '150', true],
  ['a free SKU', { paymentMode: 'FIXED', cashPrice: 0, computeAmount: '0.00' }, 0, '0', false],
  ['a mixed price', { paymentMode: 'RATIO', price: 990, cashPrice: '500', computeAmount: '12.500' }, 500, '12.5', true],
  ['zeros of the whole part', { cashPrice: 1, computeAmount: '100.00' }, 1, '100', true],
])('reads %s', (_, priced, cash, compute, hasCompute) => {
  expect(normalizeBenefitPrice(priced)).toEqual({ valid: true, cash, compute, hasCompute })
})

// With a mode set, the legacy `price` is ignored, so 990 alone leaves the cash part missing. An
// empty `paymentMode` gives way to the mode in `paymentConfig`.
test.each<[string, BenefitPriceFields | undefined]>([
  ['nothing', undefined],
  ['an unknown mode', { paymentMode: 'AUCTION', cashPrice: 100, computeAmount: '1' }],
  ['an unknown mode in the configuration', { paymentMode: '', paymentConfig: { mode: 'AUCTION' }, price: 100 }],
  ['a mode without a compute amount', { paymentConfig: { mode: 'FIXED' }, cashPrice: 100 }],
  ['a mode with only the legacy price', { paymentMode: 'FIXED', price: 990, computeAmount: '1' }],
  ['a null cash part', { paymentMode: 'FIXED', cashPrice: null, computeAmount: '1' }],
  ['an empty cash part', { cashPrice: '', computeAmount: '1' }],
  ['a negative cash part', { cashPrice: -1 }],
  ['a fraction of a fen', { cashPrice: 9.9 }],
  ['a signed compute amount', { cashPrice: 0, computeAmount: '-5' }],
  ['a compute amount with an exponent', { cashPrice: 0, computeAmount: '1e3' }],
  ['a compute amount with a blank', { cashPrice: 0, computeAmount: ' 5' }],
])('refuses %s', (_, priced) => {
  // `cash` and `compute` are left unchecked, as a refused price may hold NaN or the unreadable
  // text there.
  expect(normalizeBenefitPrice(priced)).toMatchObject({ valid: false, hasCompute: false })
})
