import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useSelection } from './selection'

const backend = useStandIn()

test('a selection is of all goods once each, and goes with its removal and with its member', async () => {
  await backend.signIn()
  const { result: selection } = inPage(() => useSelection(() => [1, 2, 2, 3]))
  selection.toggle(2)
  selection.toggleAll()
  expect([selection.spuIds, selection.selectAll]).toEqual([[1, 2, 3], true])
  selection.reset()
  expect([selection.spuIds, selection.selectAll]).toEqual([[], false])

  selection.toggle(3)
  await backend.signIn(10002)
  await backend.settled()
  expect(selection.spuIds).toEqual([])
})
