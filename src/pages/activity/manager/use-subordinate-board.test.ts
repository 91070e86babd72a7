import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { loadManagerCenter } from './center'
import { useSubordinateBoard } from './use-subordinate-board'

const backend = useStandIn()

test('the managers that were found on one level do not stand on the next', async () => {
  await backend.signIn()
  const center = await loadManagerCenter()
  const board = inPage(() =>
    useSubordinateBoard(
      () => center,
      () => {},
    ),
  ).result
  board.open(2)
  await board.loadLevelManagers()
  expect(board.members).toHaveLength(3)
  board.open(3)
  expect(board.members).toHaveLength(4)
})
