import { expect, test } from 'vitest'
import { listTypeOf, payStateOf } from './state'

test.each([
  [0, false, 'waiting'],
  [0, true, 'paid'],
  [10, false, 'paid'],
  [20, true, 'cancelled'],
  [30, true, 'cancelled'],
])('a pay order with the status %i, seen paid: %s, is %s', (status, wasSeenPaid, state) => {
  expect(payStateOf({ status }, wasSeenPaid)).toBe(state)
})

test('a payment leads to the orders of its own kind', () => {
  expect([1, '2', 3].map(orderType => listTypeOf({ orderType: orderType as number }))).toEqual([2, 1, undefined])
})
