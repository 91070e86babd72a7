/*
 * Opens the two wallet ledgers as a signed-in member and checks that their tabs separate income
 * from spending, and that newly earned points reach both list and total. The clock is set before
 * each sign-in and given back after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clockOn } from '#sandbox/backend/core/clock'
import { loadPages } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { createSignInRecord } from '@/tamsel/api/member/signin'

const backend = useStandIn()
const openPage = await loadPages(backend, '/pages/user/wallet/money', '/pages/user/wallet/score')

// A ledger lists today alone, which soon after midnight is next to nothing.
beforeEach(async () => {
  vi.setSystemTime(clockOn(Date.now(), '12:00'))
  await backend.signIn()
})
afterEach(() => void vi.useRealTimers())

test.each([
  ['money', '/pages/user/wallet/money'],
  ['points', '/pages/user/wallet/score'],
])('income and spending of %s are listed apart', async (_, url) => {
  const { root, tap } = await openPage(url)
  // The first character of each amount is its sign.
  const signs = () => [...root.querySelectorAll('li b')].map(({ textContent }) => textContent?.[0])
  for (const [name, sign] of [
    ['收入', '+'],
    ['支出', '-'],
  ] as const) {
    await tap(name)
    await backend.settled()
    // Comparing sets also fails on an empty list, so each tab must have at least one entry.
    expect(new Set(signs())).toEqual(new Set([sign]))
  }
})

test('points that are earned meanwhile are in the list and in the total above it', async () => {
  const { root, tap } = await openPage('/pages/user/wallet/score')
  const total = () => Number(root.querySelector('[aria-label="当前积分"] .figure')?.textContent)
  // Taken before the points are granted, so the difference is exactly the reward.
  const before = total()
  const { point = 0 } = await granted(createSignInRecord())
  await tap('收入')
  await backend.settled()
  expect([total() - before, root.querySelector('li b')?.textContent]).toEqual([point, `+${point}`])
})
