/*
 * Pins down how `payOrderQuery` turns its loose arguments into a query, and which pay order states
 * count as paid.
 */
import { expect, test } from 'vitest'
import { PayOrderStatus, payOrderQuery, wasPaid } from './order'

test.each<[Parameters<typeof payOrderQuery>, object]>([
  [[5], { id: 5 }],
  [[0, false], { id: 0, sync: false }],
  [[Object.freeze({ id: 5 }), true], { id: 5, sync: true }],
  [[{ no: 'P1', sync: true }], { no: 'P1', sync: true }],
  [['', undefined, 88], { no: 88 }],
  [[null, undefined, ''], {}],
])('asks for the pay order %j as %j', (lookup, query) => {
  // `toStrictEqual` also fails on a key that is present but undefined, so an argument left out
  // must leave no key behind.
  expect(payOrderQuery(...lookup)).toStrictEqual(query)
})

test.each([
  ['WAITING', false],
  ['PAID', true],
  ['REFUNDED', true],
  ['CLOSED', false],
] as const)('a pay order that is %s was paid: %s', (status, isPaid) => {
  expect(wasPaid({ status: PayOrderStatus[status] })).toBe(isPaid)
})
