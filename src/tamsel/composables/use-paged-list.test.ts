import { describe, expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { markRead } from '@/tamsel/api/system/notice'
import type { PageQuery } from '@/tamsel/request'
import { usePagedList } from './use-paged-list'

const standIn = useStandIn()

type Row = { id?: number; no: number }
type Options = Parameters<typeof usePagedList<Row>>[1]
type Shape = (rows: Row[], total: number) => Awaited<ReturnType<Parameters<typeof usePagedList<Row>>[0]>>

function listOver(ids: number[], options: Options = {}, shape: Shape = (list, total) => ({ list, total })) {
  const backend = { ids, mostRows: 100, failures: 0, failsOn: 0, asked: [] as number[], answers: Promise.resolve() }
  async function fetchPage({ pageNo, pageSize }: PageQuery) {
    backend.asked.push(pageNo)
    if (backend.failures-- > 0 || pageNo === backend.failsOn) throw new Error('服务暂不可用')
    const size = Math.min(pageSize, backend.mostRows)
    const rows = backend.ids.slice((pageNo - 1) * size, pageNo * size).map(id => ({ id, no: id }))
    const answer = shape(rows, backend.ids.length)
    await backend.answers
    return answer
  }
  const { result: list, ...page } = inPage(() => usePagedList(fetchPage, { pageSize: 2, on: 'demand', ...options }))
  const state = () => (list.status === 'ready' ? `${list.items.map(row => row.no).join('')} ${list.end}` : list.status)
  return { backend, list, state, ...page }
}

test('it folds loads, asks a failed page again and stops at the end', async () => {
  const { backend, list, state, reachBottom } = listOver([1, 2, 3])
  await Promise.all([list.reload(), list.loadMore()])
  expect(state()).toBe('12 more')
  backend.failures = 1
  await list.loadMore()
  expect([state(), list.message]).toEqual(['12 failed', '服务暂不可用'])
  reachBottom()
  await expect.poll(state).toBe('123 noMore')
  await list.loadMore()
  expect(backend.asked).toEqual([1, 2, 2])
})

test('a failed first page is no empty list; after a failed reload, page 1 still replaces the rows', async () => {
  const { backend, list, state } = listOver([1, 2, 3])
  backend.failures = 1
  await list.reload()
  expect(state()).toBe('failed')
  await list.reload()
  Object.assign(backend, { ids: [7], failures: 1 })
  await list.reload()
  expect(state()).toBe('12 failed')
  await list.loadMore()
  expect(state()).toBe('7 noMore')
})

test('it drops the answer of a load that a reload has overtaken', async () => {
  const { backend, list, state } = listOver([1, 2, 3])
  await list.reload()
  const late = list.loadMore()
  backend.ids = []
  await Promise.all([list.reload(), late])
  expect(state()).toBe('missing')
})

test.each<[string, number[], Options, Shape, number[]]>([
  ['`records` with a total as text', [1, 2, 3, 4], {}, (records, total) => ({ records, total: `${total}` }), [1, 2]],
  ['a plain list, on a short page', [1, 2, 3], {}, rows => rows, [1, 2]],
  ['a wrong total, on a short page', [1, 2, 3], { endsOn: 'short' }, list => ({ list, total: 0 }), [1, 2]],
  ['a list that ends only on an empty page', [1, 2, 3], { endsOn: 'empty' }, list => ({ list }), [1, 2, 3]],
  ['rows without an id', [1, 2, 3], {}, rows => rows.map(({ no }) => ({ no })), [1, 2]],
  ['a null row', [1, 2, 3], {}, (list, total) => ({ list: [...list, null as never], total }), [1, 2]],
])('it reads to the end of %s', async (_name, ids, options, shape, asked) => {
  const { backend, list, state } = listOver(ids, options, shape)
  await list.reload()
  for (let turn = 0; turn < 4; turn++) await list.loadMore()
  expect([state(), backend.asked]).toEqual([`${ids.join('')} noMore`, asked])
})

test('a row that a new one has pushed onto the next page shows once, by the caller’s key', async () => {
  const { backend, list, state } = listOver([2, 3, 4], { key: row => row.no }, rows => rows.map(({ no }) => ({ no })))
  await list.reload()
  backend.ids = [1, 2, 3, 4]
  await list.loadMore()
  expect(state()).toBe('234 more')
})

test('it skips nothing after a deletion', async () => {
  const { backend, list, state } = listOver([1, 2, 3, 4, 5, 6, 7])
  await list.reload()
  await list.loadMore()
  backend.ids = [2, 3, 4, 5, 6, 7]
  await list.remove(1)
  await list.loadMore()
  expect(state()).toBe('234567 noMore')
})

test('two quick deletions keep the pages that have been read', async () => {
  const { backend, list, state } = listOver([1, 2, 3, 4, 5, 6, 7])
  await list.reload()
  await list.loadMore()
  await list.loadMore()
  backend.ids = [3, 4, 5, 6, 7]
  await Promise.all([list.remove(1), list.remove(2)])
  expect(state()).toBe('34567 noMore')
})

test('it skips nothing after a row has left only the backend', async () => {
  const { backend, list, state } = listOver([1, 2, 3, 4, 5])
  await list.reload()
  backend.ids = [2, 3, 4, 5]
  await list.catchUp()
  await list.loadMore()
  expect(state()).toBe('12345 noMore')
})

describe('a list of 160 rows that is shown again', () => {
  const upTo = (count: number) => Array.from({ length: count }, (_, index) => index + 1)

  async function leaveList() {
    const opened = listOver(upTo(170), { pageSize: 10, on: 'show' })
    const { backend, list, cover } = opened
    await expect.poll(() => list.end).toBe('more')
    for (let pages = 1; pages < 16; pages++) await list.loadMore()
    cover()
    backend.asked = []
    return { ...opened, ids: () => list.items.map(({ id }) => id) }
  }

  test('keeps its length for two calls and goes on from there, without the row that has gone', async () => {
    const { backend, list, uncover, ids } = await leaveList()
    const left = upTo(170).filter(id => id !== 3)
    backend.ids = left
    uncover()
    expect([ids(), list.end]).toEqual([upTo(160), 'more'])
    await list.loadMore()
    expect([ids(), list.end]).toEqual([left, 'noMore'])
    expect(backend.asked).toEqual([1, 2, 17])
  })

  test('ends where the backend’s list ends now', async () => {
    const { backend, list, uncover, ids } = await leaveList()
    backend.ids = upTo(12)
    uncover()
    await expect.poll(ids).toEqual(upTo(12))
    expect([list.end, backend.asked]).toEqual(['noMore', [1]])
  })

  test('stays as it was when one of its calls gets no answer', async () => {
    const { backend, list, uncover, ids } = await leaveList()
    Object.assign(backend, { ids: upTo(170).slice(1), failsOn: 2 })
    uncover()
    await expect.poll(() => backend.asked).toEqual([1, 2])
    expect([ids(), list.end]).toEqual([upTo(160), 'more'])
  })

  test('reads the page too that was on its way', async () => {
    const { list, uncover, ids } = await leaveList()
    void list.loadMore()
    uncover()
    await expect.poll(ids).toEqual(upTo(170))
    expect(list.end).toBe('noMore')
  })

  test('leaves the screen to another tab that is chosen meanwhile', async () => {
    const { backend, list, uncover, ids } = await leaveList()
    uncover()
    backend.ids = [7]
    await list.restart()
    await expect.poll(ids).toEqual([7])
    expect(backend.asked).toEqual([1, 1])
  })

  test('does not bring back what a write has changed meanwhile, whichever page made it', async () => {
    const { backend, uncover, ids } = await leaveList()
    await standIn.signIn()
    backend.answers = markRead([1]).then(() => {
      backend.ids = [7]
    })
    uncover()
    await expect.poll(ids).toEqual([7])
  })
})

test.each<[string, Options, Shape]>([
  ['a total', {}, (list, total) => ({ list, total })],
  ['no total', {}, list => list],
  ['an empty page', { endsOn: 'empty' }, list => list],
])('a backend with a smaller limit, whose lists end by %s, takes no row away', async (_name, options, shape) => {
  const ids = Array.from({ length: 75 }, (_, index) => index + 1)
  const opened = listOver(ids, { pageSize: 10, on: 'show', ...options }, shape)
  const { backend, list, cover, uncover } = opened
  await expect.poll(() => list.end).toBe('more')
  for (let pages = 1; pages < 7; pages++) await list.loadMore()
  cover()
  Object.assign(backend, { asked: [], mostRows: 20, ids: [0, ...ids] })
  uncover()
  await expect.poll(() => list.items[0]?.id).toBe(0)
  expect(list.items.length).toBeGreaterThanOrEqual(70)
  backend.mostRows = 100
  for (let turn = 0; turn < 2; turn++) await list.loadMore()
  expect([list.items.map(({ id }) => id), list.end]).toEqual([[0, ...ids], 'noMore'])
})

test.each<[string, Options]>([
  ['only on an empty page', { endsOn: 'empty' }],
  ['on a short page', { endsOn: 'short' }],
])('a list that ends %s is still at its end when it is shown again', async (_name, options) => {
  const { backend, list, state, cover, uncover } = listOver([1, 2, 3], { ...options, on: 'show' })
  await expect.poll(state).toBe('12 more')
  for (const _page of [2, 3]) await list.loadMore()
  cover()
  backend.ids = [1, 2, 4]
  uncover()
  await expect.poll(state).toBe('124 noMore')
})
