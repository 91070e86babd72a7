/*
 * Checks when a benefit order may be paid in cash or in compute, and what request a compute
 * payment sends. The tables spread one change at a time over a base order that passes, so a
 * refusal can be traced to the condition that its row names. Orders are copied and never altered,
 * which leaves the clock as the only state that a test could pass on to the next.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import type { BenefitOrder } from '@/tamsel/api/benefit'
import { benefitComputePayRequest, canPayBenefitCash, canPayBenefitCompute, newBenefitRequestId } from './payment'

type Order = Partial<BenefitOrder>

/**
 * Version 0 is deliberate: a truthiness check on the version would refuse this order.
 */
const unpaid: Order = { id: 71, version: 0, paymentMode: 'FIXED', computeStatus: 'NONE' }
/**
 * The '0' has to be there, since a price with a payment mode but no compute amount is invalid.
 */
const cashOrder: Order = { ...unpaid, cashPrice: 990, computeAmount: '0', allowedActions: ['PAY'] }
const computeOrder: Order = { ...unpaid, cashPrice: 0, computeAmount: '150.5', allowedActions: ['PAY_COMPUTE'] }

// Runs after a failed test too, so a faked clock cannot leak into another one.
afterEach(() => vi.useRealTimers())

// The row with nothing to pay passes 0 fen for a price of 0: the amounts agree, and only the
// demand for a cash part above zero refuses it.
test.each<[string, Order, number, boolean]>([
  ['its own amount', {}, 990, true],
  ['another amount', {}, 989, false],
  ['no leave to pay', { allowedActions: ['CANCEL'] }, 990, false],
  ['nothing to pay', { cashPrice: 0 }, 0, false],
  ['an invalid price', { paymentMode: 'AUCTION' }, 990, false],
  ['a compute part that is not held yet', { computeAmount: '20' }, 990, false],
  ['a compute part that is held', { computeAmount: '20', computeStatus: 'FROZEN' }, 990, true],
])('paying cash with %s', (_, change, fen, allowed) => {
  expect(canPayBenefitCash({ ...cashOrder, ...change }, fen)).toBe(allowed)
})

// As a float, 150.499999999999999999 rounds to 150.5 and would cover the price; the decimal
// comparison sees the gap. Frozen compute passes with an undefined balance because the balance is
// not consulted then.
test.each<[string, Order, string | number | undefined, boolean]>([
  ['exactly enough', {}, '150.50', true],
  ['more than enough, as a number', {}, 1000, true],
  ['less by a hair that a float would miss', {}, '150.499999999999999999', false],
  ['an unknown balance', {}, undefined, false],
  ['an unreadable balance', {}, '--', false],
  ['an endless balance', {}, Number.POSITIVE_INFINITY, false],
  ['the compute held already', { computeStatus: 'FROZEN' }, undefined, true],
  ['the compute settled already', { computeStatus: 'SETTLED' }, 1000, false],
  ['a cash part', { cashPrice: 1 }, 1000, false],
])('paying compute with %s', (_, change, available, allowed) => {
  expect(canPayBenefitCompute({ ...computeOrder, ...change }, available)).toBe(allowed)
})

describe('the compute payment request', () => {
  test.each(['NONE', 'FROZEN'] as const)(
    'names the order and its version, 0 too, while compute is %s',
    computeStatus => {
      const request = benefitComputePayRequest({ ...computeOrder, computeStatus }, true, 'r1')
      expect(request).toEqual({ id: 71, version: 0, requestId: 'r1' })
    },
  )

  test('needs the confirmation and a request number', () => {
    expect(benefitComputePayRequest(computeOrder, false, 'r1')).toBeUndefined()
    expect(benefitComputePayRequest(computeOrder, true, '')).toBeUndefined()
  })

  // Each change breaks one condition of `isAwaitingCompute`, while the confirmation and request
  // number stay good. A cash price of 1 makes the price mixed, and a compute amount of '0' leaves
  // no compute to pay.
  test.each<Order>([
    { id: undefined },
    { version: undefined },
    { allowedActions: ['PAY'] },
    { computeStatus: 'SETTLED' },
    { cashPrice: 1 },
    { computeAmount: '0' },
  ])('is not made for an order with %o', change => {
    expect(benefitComputePayRequest({ ...computeOrder, ...change }, true, 'r1')).toBeUndefined()
  })
})

test('request numbers of the same millisecond differ', () => {
  // With the clock standing still both numbers share their time part, so only the random tail can
  // tell them apart.
  vi.useFakeTimers({ now: 1_750_000_000_000 })
  const first = newBenefitRequestId()
  expect(first).toMatch(/^benefit-1750000000000-[0-9a-z]{1,10}$/)
  expect(newBenefitRequestId()).not.toBe(first)
})
