/*
 * Checks that the formatters cut digits as text without rounding up, and that an idempotency key
 * lasts until it is cleared. Tables drive the formatter cases. The key tests need a signed-in
 * member, since keys are stored per operation and member, so they switch members and reload
 * modules to see which keys survive.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import {
  clearPersistentKey,
  createPersistentKey,
  formatDecimal,
  formatTruncatedDecimal,
  percentText,
  truncateNumber,
} from './helpers'

// Plain text never becomes a number, so digits beyond 2^53 survive; only exponent forms such as
// 1e-7 go through Big. The sign is split off first, so "-0.000" keeps its minus.
test.each([
  ['1234567.891000', undefined, '1,234,567.891'],
  ['-0001234.5', 0, '-1,234'],
  ['.5', undefined, '0.5'],
  ['000', undefined, '0'],
  ['100.00', undefined, '100'],
  ['999.999', 2, '999.99'],
  ['1.0009', 3, '1'],
  ['0.123456789012345', undefined, '0.123456789012'],
  ['9007199254740993123.000000000001', undefined, '9,007,199,254,740,993,123.000000000001'],
  ['1.2.3', undefined, '1.2'],
  ['-0.000', undefined, '-0'],
  [0.29, 2, '0.29'],
  [1e-7, 6, '0'],
  [-2.5e-7, undefined, '-0.00000025'],
  ['', undefined, '0'],
  [null, undefined, '0'],
])('formatDecimal(%j, %s) reads %s', (value, maxFraction, text) => {
  expect(formatDecimal(value, maxFraction)).toBe(text)
})

// The maximum caps the minimum: 2 and 5 give two digits. Negative and NaN limits count as 0, and
// 2.9 as 2.
test.each([
  ['12.3', 4, 2, '12.30'],
  ['1200', 4, 2, '1,200.00'],
  ['12.34567', 4, 2, '12.3456'],
  ['12.34567', 2, 5, '12.34'],
  ['9.99', undefined, undefined, '9'],
  ['9.99', -1, 2, '9'],
  ['9.99', Number.NaN, 2, '9'],
  ['9', 2.9, 2.9, '9.00'],
])('formatTruncatedDecimal(%j, %s, %s) reads %s', (value, maxFraction, minFraction, text) => {
  expect(formatTruncatedDecimal(value, maxFraction, minFraction)).toBe(text)
})

test.each([
  [12.345, '12.34%'],
  [0, '0%'],
  [null, '--'],
  [undefined, '--'],
])('percentText(%s) reads %s', (value, text) => {
  expect(percentText(value)).toBe(text)
})

// Cuts toward zero: -2.789 becomes -27.89, then -27, then -2.7.
test.each([
  [2.789, 1, 2.7],
  ['-2.789', 1, -2.7],
  [2.789, -1, 2],
  [1.005, 2, 1],
  ['many', 2, 0],
])('truncateNumber(%j, %s) gives %s', (value, digits, number) => {
  expect(truncateNumber(value, digits)).toBe(number)
})

describe('a persistent key', () => {
  const backend = useStandIn()

  async function signIn(memberId: number) {
    await backend.signIn(memberId)
    await useUserStore().getInfo()
  }

  beforeEach(() => signIn(10001))

  test('is stored, and comes back after a restart whatever the scope', async () => {
    const key = createPersistentKey('transfer', 10001)
    expect(key).toMatch(/^transfer-10001-[0-9a-z]+-[0-9a-z]{1,10}$/)

    // Reloaded modules start without the old in-memory state. The key is found without its scope
    // because the storage key holds only operation and member.
    vi.resetModules()
    const { connectSession } = await import('@/tamsel/startup/session')
    connectSession()
    const restarted = await import('./helpers')
    expect(restarted.createPersistentKey('transfer')).toBe(key)
  })

  test("is neither used nor cleared by another member's write", async () => {
    const key = createPersistentKey('transfer')
    await signIn(10002)
    expect(createPersistentKey('transfer')).not.toBe(key)
    // Clears the key of member 10002 only.
    clearPersistentKey('transfer')

    await signIn(10001)
    expect(createPersistentKey('transfer')).toBe(key)
  })

  test('is made afresh once cleared, while other operations keep theirs', () => {
    const transfer = createPersistentKey('transfer')
    const exit = createPersistentKey('collector-cancel')
    clearPersistentKey('transfer')

    expect(createPersistentKey('transfer')).not.toBe(transfer)
    expect(createPersistentKey('collector-cancel')).toBe(exit)
  })
})
