import { expect, onTestFinished, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { useAppStore } from '@/tamsel/stores/app'
import { fillStores } from './app'

const backend = useStandIn()

test('a later template keeps the tab bar and theme it lacks, and a missing one changes nothing', async () => {
  const app = useAppStore()
  await fillStores()
  const { basic } = app.template
  expect(basic).toMatchObject({ theme: 'blue', tabbar: { mode: 2 } })

  for (const data of [{ property: {} }, null]) {
    await backend.fail('/promotion/diy-template/used', { answer: { code: 0, data } })
    await fillStores()
    expect(app.template).toEqual({ basic })
  }
})

test.each([
  ['full', ['setItem']],
  ['blocked', ['getItem', 'setItem', 'removeItem']],
] as const)('a visitor’s app starts and reaches the backend when storage is %s', async (_state, failing) => {
  for (const method of failing) {
    const call = vi.spyOn(Storage.prototype, method).mockImplementation(() => {
      throw new Error('refused')
    })
    onTestFinished(() => call.mockRestore())
  }
  const app = useAppStore()
  await fillStores()
  expect(app.template.basic.tabbar).toBeDefined()
})
