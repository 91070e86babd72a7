/*
 * Opens a page with `useLoginGuard` and counts the moves to the login page, with `go` mocked so
 * that the page stays uppermost after one.
 */
import { expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { go } from '@/tamsel/router'
import { sanitizeBenefitRedirect } from '@/tamsel/router/return-targets'
import { useLoginGuard } from './use-login-guard'

vi.mock('@/tamsel/router', () => ({ go: vi.fn() }))
const backend = useStandIn()

test('a visitor is sent to the login page once, and again only by their own tap', async () => {
  const { result: guard } = inPage(() => useLoginGuard(sanitizeBenefitRedirect), '/pages/benefit/order-list')
  expect([await guard.ensureLogin(), await guard.ensureLogin()]).toEqual([false, false])
  expect(vi.mocked(go).mock.calls).toEqual([['/pages/index/login?from=%2Fpages%2Fbenefit%2Forder-list']])

  // This tap makes the second move; the one after the sign-in resolves true and adds none, hence
  // two in all.
  await guard.askAgain()
  await backend.signIn()
  expect(await guard.askAgain()).toBe(true)
  expect(go).toHaveBeenCalledTimes(2)
})

test('a page that the visitor has left for another sends them nowhere', async () => {
  // The mock is shared, and still holds the calls of the test before.
  vi.mocked(go).mockClear()
  const { result: guard, cover } = inPage(() => useLoginGuard(sanitizeBenefitRedirect), '/pages/benefit/order-list')
  const asked = guard.ensureLogin()
  // The page is covered while `ensureLogin` still awaits the session, so `isTop` must be read
  // after that wait, not before.
  cover()
  expect([await asked, vi.mocked(go).mock.calls]).toEqual([false, []])
})
