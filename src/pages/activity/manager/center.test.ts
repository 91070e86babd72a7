import { beforeEach, describe, expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { applyAuthorization } from '@/tamsel/api/energy/store-manager'
import { useUserStore } from '@/tamsel/stores/user'
import { submitInboundOrder, submitPowerCardAllocation } from './card-orders'
import { loadManagerCenter, type ManagerCenter } from './center'
import { grantableLevelIdOf } from './levels'
import { useSubordinateBoard } from './use-subordinate-board'

const API = '/energy/store-manager'
const PARTS = [
  '/my',
  '/stock/page',
  '/inbound-order/page',
  '/transfer/page',
  '/authorization/page',
  '/authorization/grantable-levels',
]
const REFUSAL = { answer: { code: 1030040099, msg: '暂不可用' } }

const backend = useStandIn()
let center: ManagerCenter

beforeEach(async () => {
  await backend.signIn()
  await useUserStore().getInfo()
  center = await loadManagerCenter()
})

describe('loading', () => {
  test('what cannot be reloaded stays; at first a lost list is absent, and a lost record fails the page', async () => {
    for (const path of PARTS) await backend.fail(API + path, { ...REFUSAL, times: 99 })
    expect(await loadManagerCenter(center)).toEqual(center)
    await expect(loadManagerCenter()).rejects.toThrow('暂不可用')

    await backend.mend()
    await backend.fail(`${API}/transfer/page`, REFUSAL)
    expect(await loadManagerCenter()).toMatchObject({ stock: 86, transfers: undefined })
  })

  test('without grantable levels the subordinates are counted from all accepted ones', async () => {
    await backend.fail(`${API}/authorization/grantable-levels`, REFUSAL)
    expect((await loadManagerCenter()).subordinates).toEqual(center.subordinates)
    expect(center.subordinates.map(({ total }) => total)).toEqual([3, 4])
  })

  test('who is still under review counts as no subordinate', async () => {
    const [level] = center.grantable
    await applyAuthorization({ granteeUserId: 10003, targetLevelId: level?.targetLevelId ?? '', remark: '' })
    expect((await loadManagerCenter()).subordinates).toEqual(center.subordinates)
  })

  test('only completed transfers are listed', async () => {
    expect(await backend.calls(`${API}/transfer/page`)).toMatchObject([{ query: { status: 'COMPLETED' } }])
  })
})

test('a restock is of the card on sale, not of one that was ordered before', async () => {
  const earlier = { id: 1, quantity: 3, specVersionId: 99 }
  await backend.fail(`${API}/inbound-order/page`, { answer: { code: 0, data: { list: [earlier] } } })
  await submitInboundOrder(await loadManagerCenter(), '5')
  const specVersionId = center.spec.id
  expect(await backend.calls(`${API}/inbound-order/create`)).toMatchObject([{ body: { specVersionId, quantity: 5 } }])
})

test.each([
  ['a restock', () => submitInboundOrder(center, '3')],
  ['an allocation', () => submitPowerCardAllocation(center, 10003, '2')],
])('%s that the backend refuses is not called done', async (_, submit) => {
  for (const order of ['inbound-order', 'power-card/allocation']) await backend.fail(`${API}/${order}/create`, REFUSAL)
  expect([await submit(), backend.toast()]).toEqual([false, '暂不可用'])
})

describe('after a lost answer', () => {
  test('an order is found among those that were placed, and the same one can be placed again', async () => {
    await backend.fail(`${API}/inbound-order/create`, { drop: true })
    const outcomes = []
    for (const typed of ['3', '10', '3']) outcomes.push([await submitInboundOrder(center, typed), backend.toast()])
    expect(outcomes).toEqual(Array(3).fill([true, '进货申请已提交']))
    expect((await loadManagerCenter()).restocks?.map(({ quantity }) => quantity)).toEqual([3, 10, 3, 60, 50, 40, 30])
  })

  test('an allocation is found in the records, and every further one leaves the stock', async () => {
    await backend.fail(`${API}/power-card/allocation/create`, { drop: true })
    const stocks = []
    for (const [receiver, typed] of [
      [10003, '2'],
      [10003, '3'],
      [10005, '2'],
      [10003, '2'],
    ] as const) {
      expect([await submitPowerCardAllocation(center, receiver, typed), backend.toast()]).toEqual([true, '划拨成功'])
      stocks.push((await loadManagerCenter()).stock)
    }
    expect(stocks).toEqual([84, 81, 79, 77])
  })

  test.each([
    ['quantity', 10003, '3', 81],
    ['member', 10005, '2', 82],
  ])('an unanswered allocation lends its number to no other %s', async (_, receiver, typed, stock) => {
    await backend.fail(`${API}/power-card/allocation/create`, { drop: true })
    await backend.fail(`${API}/transfer/page`, REFUSAL)
    expect(await submitPowerCardAllocation(center, 10003, '2')).toBe(false)
    await submitPowerCardAllocation(center, receiver, typed)
    expect((await loadManagerCenter()).stock).toBe(stock)
  })
})

test.each<[string, () => Promise<boolean>]>([
  [
    '仅有效的店长可以进货',
    () => submitInboundOrder({ ...center, account: { levelCode: 'L1', status: 'DISABLED' } }, '1'),
  ],
  ['暂未获取到有效的电力卡规格', () => submitInboundOrder({ ...center, spec: {} }, '1')],
  ['请先核验接收用户', () => submitPowerCardAllocation(center, undefined, '1')],
  ['暂未获取到有效电力卡规格', () => submitPowerCardAllocation({ ...center, spec: {} }, 10003, '1')],
])('"%s" is said before anything is sent', async (complaint, submit) => {
  expect([await submit(), backend.toast()]).toEqual([false, complaint])
  expect((await backend.calls()).filter(({ path }) => path.endsWith('/create'))).toEqual([])
})

describe('the board', () => {
  function openBoard() {
    const board = inPage(() =>
      useSubordinateBoard(
        () => center,
        () => {},
      ),
    ).result
    board.open(2)
    return board
  }

  test('filters by user number, and keeps its list when that is wrong or the query fails', async () => {
    const board = openBoard()
    const search = async (filter: string) => {
      board.filter = filter
      await board.loadLevelManagers()
      return board.members?.length
    }
    expect(await search(' 10005 ')).toBe(1)
    expect(await search(String(center.subordinates[1]?.members?.[0]?.granteeUserId))).toBe(0)
    expect(await search('10005')).toBe(1)
    expect([await search('012'), backend.toast()]).toEqual([1, '用户编号必须大于0'])
    await backend.fail(`${API}/authorization/page`, { answer: { code: 1030040099, msg: '' } })
    expect([await search(''), backend.toast()]).toEqual([1, '店长列表查询失败'])
    expect(await search('')).toBe(3)
  })

  test('stays on its list when the level is no longer granted', async () => {
    const board = openBoard()
    await backend.fail(`${API}/authorization/grantable-levels`, { answer: { code: 0, data: [] } })
    await board.startAdding()
    expect([board.isAdding, backend.toast()]).toEqual([false, '当前不可添加1级店长'])
  })

  test('keeps the candidate of a refused proposal', async () => {
    const board = openBoard()
    await board.startAdding()
    board.candidate.keyword = '10005'
    await board.candidate.verify()
    await board.submitManagerAuthorization()
    expect([backend.toast(), board.isAdding, board.candidate.user?.identity]).toEqual(['该用户已是店长', true, '店长'])
  })

  test('proposes a member for the level that is open', async () => {
    const board = openBoard()
    board.open(3)
    await board.startAdding()
    board.candidate.keyword = '10003'
    await board.candidate.verify()
    await board.submitManagerAuthorization()
    const targetLevelId = grantableLevelIdOf(3, center.grantable)
    expect(await backend.calls(`${API}/authorization/apply`)).toMatchObject([{ body: { targetLevelId } }])
  })

  test('shows what was found on one level no longer on the next', async () => {
    const board = openBoard()
    await board.loadLevelManagers()
    expect(board.members).toHaveLength(3)
    board.open(3)
    expect(board.members).toHaveLength(4)
  })

  test('drops what is found after it was opened anew', async () => {
    const board = openBoard()
    board.candidate.keyword = '10003'
    const late = [board.candidate.verify(), board.loadLevelManagers()]
    board.open(3)
    await Promise.all(late)
    expect([board.candidate.user, board.members]).toEqual([undefined, center.subordinates[1]?.members])
  })
})
