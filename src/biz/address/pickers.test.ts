import { expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import type { Address } from '@/tamsel/api/member/address'
import { useModalStore } from '@/tamsel/stores/modal'
import { SELECT_ADDRESS, usePickers } from './pickers'

const backend = useStandIn()

test('a tap that led to the login hears no address that another page asks for', async () => {
  const [take, takeElsewhere] = [vi.fn(), vi.fn()]
  const { result: pickers, cover } = inPage(usePickers)
  pickers.pickAddress(take)
  expect(useModalStore().auth).not.toBe('')
  await backend.signIn()
  cover()
  inPage(usePickers, '/pages/order/confirm').result.pickAddress(takeElsewhere)
  SELECT_ADDRESS.emit({ addressInfo: { id: 1 } as Address })
  expect([take.mock.calls.length, takeElsewhere.mock.calls.length]).toEqual([0, 1])
})
