/*
 * Checks the texts about levels: their attributes, the marks of the next level, missing fragments,
 * the time of the quota reset and the two tables of levels. A shared level and a small rule
 * factory supply the data, and each test overrides only the fields it is about.
 */
import { expect, test } from 'vitest'
import type { QuantumLevelRule, QuantumSnapshot } from '@/tamsel/api/energy/quantum'
import {
  changeMarks,
  growthRows,
  missingFragmentsText,
  quantumAttributeLines,
  quotaLadder,
  quotaResetText,
} from './levels'

const LEVEL = { batteryAmount: '120', outputCompute: '12', durationMs: 1_800_000, feeDiscount: 0.15 }

/**
 * Makes a permanent level unless `stateType` is overridden.
 */
const rule = (level: number, fields: Partial<QuantumLevelRule> = {}): QuantumLevelRule => ({
  ...LEVEL,
  id: level,
  level,
  stateType: 0,
  upgradeFragments: 0,
  revision: 1,
  ...fields,
})

test('ratio and rate are rounded, and missing where there is nothing to divide by', () => {
  const values = (state: object) => quantumAttributeLines(state).map(line => line.value)
  // 20 / 3 = 6.666… is rounded to 6.67, and 3 in 70 seconds are 154.285… an hour, rounded to
  // 154.29.
  expect(values({ batteryAmount: 20, outputCompute: 3, durationMs: 70_000, feeDiscount: 0 })).toEqual([
    '6.67电池 = 1算力',
    '20电池 =3算力',
    '01:10',
    '154.29算力/小时',
    '0%',
  ])
  expect(values({})).toEqual(['—', '—电池 =—算力', '00:00', '—', '—'])
})

test('the marks of the next level are exact, and a dash where nothing changes', () => {
  // The duration drops by 290 000 ms, which is 4.83 minutes and rounds to 5.
  const next = { ...LEVEL, outputCompute: '16', durationMs: 1_510_000, feeDiscount: 0.18 }
  expect(changeMarks(LEVEL, next)).toEqual({ battery: '—', duration: '↓5', output: '↑4', fee: '↑3%' })
  // With nothing known about the present level all four marks are dashes, so the set holds a
  // single one.
  expect(new Set(Object.values(changeMarks({}, next)))).toEqual(new Set(['—']))
})

test.each([
  ['36', '164'],
  ['199.5', '1'],
  ['200', undefined],
])('with %s of 200 fragments, %s are missing', (fragmentBalance, missing) => {
  const snapshot = { fragmentBalance, nextLevel: rule(7, { upgradeFragments: 200 }) } as QuantumSnapshot
  expect(missingFragmentsText(snapshot)).toBe(missing)
})

test('the reset is named only for a second of the day', () => {
  // 16 259 seconds are 04:30:59; the seconds are dropped, not rounded up to 04:31.
  expect([0, 16_259].map(quotaResetText)).toEqual(['每日00:00重置', '每日04:30重置'])
  expect(new Set([undefined, null, 86_400, -1, 3.5].map(quotaResetText))).toEqual(new Set(['每日按系统时间重置']))
})

test('the tables hold the permanent levels in order, and the fragments add up', () => {
  // The rules are out of order and hold a temporary level 9, which neither table may show. Level 5
  // is too low for the quota ladder but opens the growth table. The costs 0, 100 and 300 add up to
  // 0, 100 and 400.
  const rules = [
    rule(7, { upgradeFragments: 300, dailyQuota: 40 }),
    rule(9, { stateType: 1 }),
    rule(5),
    rule(6, { upgradeFragments: '100', durationMs: 90_000 }),
  ]
  expect(quotaLadder(rules).map(({ level }) => level)).toEqual([6, 7])
  expect(growthRows(rules).map(({ cells }) => cells.join(' '))).toEqual([
    '0 120→12 30分 24 15% —',
    '100 120→12 01:30 480 15% —',
    '400 120→12 30分 24 15% 40',
  ])
})
