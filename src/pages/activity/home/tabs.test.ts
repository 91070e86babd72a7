/*
 * Checks which tab useActivityTabs selects and which panels it creates, with the idle wait mocked
 * to resolve at once.
 */
import { expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useActivityTabs } from './tabs'

vi.mock('@/kit/idle', () => ({ whenIdle: async () => {} }))

test('an unknown tab opens the games, and the other panels follow when the line is quiet', async () => {
  // Matching is exact, so the capital C makes this unknown.
  const { activeTab, created } = inPage(() => useActivityTabs('Center')).result
  expect([activeTab.value, ...created]).toEqual(['game', 'game'])
  await expect.poll(() => created.size).toBe(3)
})

test('of two selections the later holds, although the first still waits for its panel', async () => {
  const { activeTab, select } = inPage(() => useActivityTabs('account')).result
  // The panel for account already exists, so the second call finishes first.
  await Promise.all([select('center'), select('account')])
  expect(activeTab.value).toBe('account')
})
