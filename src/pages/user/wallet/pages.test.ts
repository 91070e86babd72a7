import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { drawPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import Money from './money.vue'
import Score from './score.vue'

const backend = useStandIn()

// A ledger lists today alone, which soon after midnight is next to nothing.
beforeEach(() => vi.setSystemTime(new Date().setHours(12)))
afterEach(() => void vi.useRealTimers())

async function opened(component: Component) {
  await backend.signIn()
  const page = drawPage(component)
  await backend.settled()
  return page
}

test.each([
  ['money', Money],
  ['points', Score],
])('income and spending of %s are listed apart', async (_, component) => {
  const { screen, tap } = await opened(component)
  const signs = () => [...screen.querySelectorAll('li b')].map(({ textContent }) => textContent?.[0])
  for (const [name, sign] of [
    ['收入', '+'],
    ['支出', '-'],
  ] as const) {
    await tap(name)
    await backend.settled()
    expect(new Set(signs())).toEqual(new Set([sign]))
  }
})

test.each([
  ['movements', Money, '/pay/wallet/transaction/page'],
  ['points', Score, '/member/point/record/page'],
])('a refused list of %s offers the retry, and does not say that there is none', async (_, component, path) => {
  await backend.fail(path, { answer: { code: 1, msg: '系统繁忙' } })
  const { screen, tap } = await opened(component)
  expect(screen.textContent).not.toContain('暂无')
  await tap('重新加载')
  await backend.settled()
  expect(screen.querySelector('li, article, .tile')).not.toBeNull()
})
