import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { loadManagerCenter } from './center'
import { grantableLevelIdOf } from './levels'
import { useSubordinateBoard } from './use-subordinate-board'

const backend = useStandIn()

async function openBoard() {
  await backend.signIn()
  const center = await loadManagerCenter()
  const { result } = inPage(() =>
    useSubordinateBoard(
      () => center,
      () => {},
    ),
  )
  return { center, board: result }
}

test('a member is proposed for the level that is open', async () => {
  const { board, center } = await openBoard()
  board.open(3)
  await board.startAdding()
  board.candidate.keyword = '10003'
  await board.candidate.verify()
  await board.submitManagerAuthorization()
  const targetLevelId = grantableLevelIdOf(3, center.grantable)
  expect(await backend.calls('/energy/store-manager/authorization/apply')).toMatchObject([{ body: { targetLevelId } }])
})

test('the managers that were found on one level do not stand on the next', async () => {
  const { board } = await openBoard()
  board.open(2)
  await board.loadLevelManagers()
  expect(board.members).toHaveLength(3)
  board.open(3)
  // `open` has cleared the search result, so these four come from the center's own members.
  expect(board.members).toHaveLength(4)
})
