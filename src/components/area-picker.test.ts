import { expect, test } from 'vitest'
import { afterTurn } from './area-picker'

test.each([
  ['province', [2, 3, 4], [5, 3, 4], [5, 0, 0]],
  ['city', [2, 3, 4], [2, 1, 4], [2, 1, 0]],
  ['district', [2, 3, 4], [2, 3, 6], [2, 3, 6]],
])('another %s takes the wheels below it to their top', (_wheel, applied, turned, expected) => {
  expect(afterTurn(applied, turned)).toEqual(expected)
})
