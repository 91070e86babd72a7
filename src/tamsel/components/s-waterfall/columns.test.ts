/*
 * Checks how `dealColumns` shares out four items as their heights become known.
 */
import { expect, test } from 'vitest'
import { dealColumns } from './columns'

// In the tie row, `a` puts the left column 200 ahead, `b` and `c` make up 100 each, and `d` goes
// left at a lead of 0.
test.each<[string, Record<string, number>, string, string]>([
  ['nothing is measured yet', {}, 'a', ''],
  ['each report places one more', { a: 300 }, 'a', 'b'],
  ['the shorter column takes the next', { a: 300, b: 100, c: 100 }, 'a', 'bcd'],
  ['a tie goes left', { a: 200, b: 100, c: 100, d: 50 }, 'ad', 'bc'],
  ['a later height waits for the earlier ones', { b: 100, c: 100 }, 'a', ''],
])('%s', (_name, heights, left, right) => {
  expect(dealColumns([...'abcd'], item => heights[item])).toEqual({ left: [...left], right: [...right] })
})
