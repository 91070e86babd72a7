/*
 * Checks where the posters of a ring stand and which lie on the cards behind.
 */
import { expect, it } from 'vitest'
import { range } from '@/tamsel/helper/list'
import { cardsBehind, placeOf } from './carousel'

it.each([
  { count: 1, current: 0, places: [0], behind: [] },
  { count: 2, current: 1, places: [1, 0], behind: [0] },
  { count: 3, current: 0, places: [0, 1, -1], behind: [2, 1] },
  { count: 6, current: 5, places: [1, 2, 2, -2, -1, 0], behind: [1, 0] },
])('stands $count posters round poster $current', ({ count, current, places, behind }) => {
  // Of six, poster 2 is three steps from poster 5, exactly half way round, and counts as ahead: 2,
  // not -2.
  expect(range(0, count - 1).map(index => placeOf(index, current, count))).toEqual(places)
  expect(cardsBehind(current, count).map(({ index }) => index)).toEqual(behind)
})
