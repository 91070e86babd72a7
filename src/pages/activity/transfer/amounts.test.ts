/*
 * Tests the helpers for transfer amounts: cleaning typed text, capping it, and reading fee rate,
 * used quota and compute account.
 */
import { expect, test } from 'vitest'
import { clampToMaxAmount, computeAccountOf, feeRateText, sanitizeTransferAmount, usedQuotaOf } from './amounts'

test.each([
  ['0012.5', '12'],
  ['000', ''],
  ['1,200 个', '1200'],
  ['.5', ''],
])('typing "%s" leaves "%s"', (typed, left) => {
  expect(sanitizeTransferAmount(typed)).toBe(left)
})

// The third amount is one above 2 to the power of 53, which a plain number cannot hold, so the
// comparison must not round.
test.each([
  ['100', '99.999', '99.999'],
  ['100', '100.000', '100'],
  ['9007199254740993', '9007199254740992', '9007199254740992'],
  ['', '12', ''],
])('"%s" under a maximum of %s is "%s"', (amount, maximum, clamped) => {
  expect(clampToMaxAmount(amount, maximum)).toBe(clamped)
})

test.each([
  [undefined, '5%'],
  ['0.29', '29%'],
  [0, '0%'],
  ['free', '0%'],
])('a fee rate of %s reads %s', (rate, text) => {
  expect(feeRateText(undefined, rate)).toBe(text)
})

// 500.3 less 120.1 is 380.2, and more left than the quota gives 0. Null counts as nothing left,
// while undefined falls back to `dailyUsedQuota`.
test.each([
  ['120.1', '380.2'],
  ['600', '0'],
  [null, '500.3'],
  [undefined, '7'],
])('with %s of the quota left, %s is used', (dailyRemainingQuota, used) => {
  const membership = { status: 'ACTIVE', dailyTransferQuota: '500.3', dailyUsedQuota: '7' }
  expect(usedQuotaOf(membership, { dailyRemainingQuota })).toBe(used)
})

test.each([
  ['is known under its other names', { code: 'power', amount: 2 }],
  ['holds only what is available', { assetType: 'COMPUTE', balance: 5, availableAmount: 2 }],
])('the compute account %s', (_, account) => {
  expect(computeAccountOf([{ type: 'BATTERY', balance: 1 }, account]).balance).toBe(2)
})
