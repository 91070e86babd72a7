/*
 * Pins how progress and tiers are worded: progress stays within 0 and 100, surplus digits are cut,
 * and what is no number reads as 0.
 */
import { expect, it } from 'vitest'
import { progressPercent, tierRow } from './overview'

it.each([
  [1.5, '100'],
  [-0.2, '0'],
  ['0.12345', '12.34'],
  [0.29, '29'],
  [undefined, '0'],
  ['abc', '0'],
])('shows the progress %j as %s', (progress, percent) => {
  expect(progressPercent(progress)).toBe(percent)
})

// A capacityFactor of 0 counts as given, so factor does not replace it.
it.each([
  [{ thresholdRatio: 0.58, capacityFactor: '0.5120' }, '58%', '0.512'],
  [{ thresholdRatio: 'abc', capacityFactor: 0, factor: 1 }, '0%', '0'],
  [{ thresholdRatio: '0.299', factor: '0.8' }, '29%', '0.8'],
])('words the tier %j', (tier, share, factor) => {
  expect(tierRow(tier)).toEqual({ share, factor })
})
