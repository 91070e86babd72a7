/*
 * Checks that selecting all goods drops duplicates, toggles back to nothing, and that both a reset
 * and a sign-out empty the selection.
 */
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { useSelection } from './selection'

const backend = useStandIn()

test('all goods are selected and let go at once, each a single time, and a reset forgets them', () => {
  const selection = inPage(() => useSelection(() => [1, 2, 2, 3])).result
  selection.toggle(2)
  // With 2 selected, 1 and 3 are still missing. toggleAll therefore selects everything, in the
  // order of the loaded list.
  expect(selection.selectAll).toBe(false)
  selection.toggleAll()
  expect([selection.spuIds, selection.selectAll]).toEqual([[1, 2, 3], true])
  selection.toggleAll()
  expect(selection.spuIds).toEqual([])

  selection.toggle(3)
  selection.reset()
  expect([selection.spuIds, selection.selectAll]).toEqual([[], false])
})

test('what one member has selected is not deleted by the next', async () => {
  await backend.signIn()
  const selection = inPage(() => useSelection(() => [1, 2])).result
  selection.toggleAll()
  useUserStore().logout()
  // The check waits one tick for the sign-out to take effect.
  await nextTick()
  expect([selection.spuIds, selection.editMode]).toEqual([[], false])
})
