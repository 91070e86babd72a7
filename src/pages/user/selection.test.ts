import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { useSelection } from './selection'

const backend = useStandIn()

test('what one member has selected is not deleted by the next', async () => {
  await backend.signIn()
  const { result: selection } = inPage(() => useSelection(() => [1001, 1002]))
  selection.toggle(1002)
  useUserStore().logout()
  await backend.signIn(10003)
  await nextTick()
  expect(selection.spuIds).toEqual([])
})
