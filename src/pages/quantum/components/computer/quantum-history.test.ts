import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { PAGE } from '@/kit/pages/page'
import QuantumHistory from './quantum-history.vue'

const backend = useStandIn()

test('another tab begins with its newest record, not below the last row of the one before', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  await backend.signIn()
  const { page } = inPage(() => {})
  const root = document.createElement('div')
  createApp(QuantumHistory, { owner: '10001' }).provide(PAGE, page).mount(root)
  await backend.settled()
  const tabs = [...root.querySelectorAll<HTMLElement>('[role=tab]')]
  tabs.find(({ textContent }) => textContent?.trim() === '加速记录')?.click()
  await backend.settled()
  const asked = await backend.calls('/energy/quantum/history/events')
  expect(asked.map(({ query }) => query)).toEqual([{ limit: '20', category: 'BURN' }])
})
