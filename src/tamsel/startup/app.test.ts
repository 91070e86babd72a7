import { expect, onTestFinished, test, vi } from 'vitest'
import { drawn } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import OrderCard from '@/tamsel/blocks/s-order-card/s-order-card.vue'
import WalletCard from '@/tamsel/blocks/s-wallet-card/s-wallet-card.vue'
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

test('a start leaves wallet and counters to whatever shows them', async () => {
  await backend.signIn()
  await fillStores()
  await backend.settled()
  const asked = async () => Promise.all(['/member/user/get', '/pay/wallet/get', '/trade/order/get-count'].map(count))
  const count = async (path: string) => (await backend.calls(path)).length
  expect(await asked()).toEqual([1, 0, 0])

  const wallet = drawn(WalletCard, { data: {} })
  drawn(OrderCard, { data: {} })
  expect(wallet.root.textContent).toContain('--元')
  await backend.settled()
  expect(wallet.root.textContent).toContain('1286.40')
  expect(await asked()).toEqual([1, 1, 1])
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
