import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'

const backend = useStandIn()
const open = await loadPages(backend, '/pages/user/wallet/money', '/pages/user/wallet/score')

// A ledger lists today alone, which soon after midnight is next to nothing.
beforeEach(() => vi.setSystemTime(new Date().setHours(12)))
afterEach(() => void vi.useRealTimers())

async function opened(url: string) {
  await backend.signIn()
  return open(url)
}

test.each([
  ['money', '/pages/user/wallet/money'],
  ['points', '/pages/user/wallet/score'],
])('income and spending of %s are listed apart', async (_, url) => {
  const { root, tap } = await opened(url)
  const signs = () => [...root.querySelectorAll('li b')].map(({ textContent }) => textContent?.[0])
  for (const [name, sign] of [
    ['收入', '+'],
    ['支出', '-'],
  ] as const) {
    await tap(name)
    await backend.settled()
    expect(new Set(signs())).toEqual(new Set([sign]))
  }
})
