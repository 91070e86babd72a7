/*
 * Checks how typed text becomes an amount to burn or an error text, and how much boost time the
 * preview derives from it.
 */
import { expect, test } from 'vitest'
import { burnYieldMs, readBurnAmount } from './burn'

/**
 * The balance is 2^53 and a half, more digits than a floating-point number keeps, so telling .50
 * from .51 below takes an exact comparison.
 */
const HELD = { batteryBalance: '9007199254740992.5', batteryScale: 2 }

test.each(['', '0', '0.00', '-1', '1e3', '.5', '5.', '1.234', '1,000'])('"%s" is no amount to burn', typed => {
  expect(readBurnAmount(typed, HELD)).toEqual({ error: '请输入大于 0 的电池数量，最多 2 位小数' })
})

test.each([
  [' 007.50 ', { amount: '7.50' }],
  ['00.05', { amount: '0.05' }],
  ['9007199254740992.50', { amount: '9007199254740992.50' }],
  ['9007199254740992.51', { error: '电池余额不足' }],
])('"%s" gives %o', (typed, result) => {
  expect(readBurnAmount(typed, HELD)).toEqual(result)
})

test('without a scale only whole batteries burn', () => {
  // A balance of 9 would cover 1.5, so it is the missing scale, read as 0, that refuses it.
  expect(readBurnAmount('1.5', { batteryBalance: 9 }).error).toContain('最多 0 位小数')
})

test('the preview promises not a moment more than the batteries yield', () => {
  expect(['1.1', '', '十'].map(typed => burnYieldMs(typed, 60_000))).toEqual([66_000, 0, 0])
})
