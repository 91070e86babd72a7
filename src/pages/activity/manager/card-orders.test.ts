import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { submitInboundOrder } from './card-orders'
import { loadManagerCenter } from './center'

const backend = useStandIn()
const API = '/energy/store-manager/inbound-order'

test('a restock is of the card on sale, not of one that was ordered before', async () => {
  await backend.signIn()
  await useUserStore().getInfo()
  const { spec } = await loadManagerCenter()
  const earlier = { id: 1, quantity: 3, specVersionId: 99 }
  await backend.fail(`${API}/page`, { answer: { code: 0, data: { list: [earlier] } } })
  await submitInboundOrder(await loadManagerCenter(), '5')
  expect(await backend.calls(`${API}/create`)).toMatchObject([{ body: { specVersionId: spec.id, quantity: 5 } }])
})
