import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { useSelection } from './selection'

const backend = useStandIn()

test('what one member has selected is not deleted for the next', async () => {
  await backend.signIn()
  const selection = inPage(() => useSelection(() => [1, 2])).result
  selection.toggleAll()
  expect(selection.spuIds).toEqual([1, 2])
  useUserStore().logout()
  await nextTick()
  expect([selection.spuIds, selection.editMode]).toEqual([[], false])
})

test('some of the goods are not all of them: the next tap selects the rest', () => {
  const selection = inPage(() => useSelection(() => [1, 2])).result
  selection.toggle(2)
  expect(selection.selectAll).toBe(false)
  selection.toggleAll()
  expect([selection.spuIds, selection.selectAll]).toEqual([[1, 2], true])
  selection.toggleAll()
  expect(selection.spuIds).toEqual([])
})
