import { describe, expect, test } from 'vitest'
import type { Answer, PageResult } from '@/tamsel/request'
import { usePagedList } from './use-paged-list'

describe('a paged list', () => {
  type Row = { id: number }

  function listOver(ids: number[]) {
    const backend = { ids, failures: 0, asked: [] as number[] }
    const list = usePagedList(
      async ({ pageNo, pageSize }): Promise<Answer<PageResult<Row>>> => {
        backend.asked.push(pageNo)
        if (backend.failures-- > 0) return false
        const page = backend.ids.slice((pageNo - 1) * pageSize, pageNo * pageSize)
        return { code: 0, msg: '', data: { list: page.map(id => ({ id })), total: backend.ids.length } }
      },
      { pageSize: 2 },
    )
    return { backend, list, state: () => `${list.items.value.map(row => row.id).join('')} ${list.status.value}` }
  }

  test('folds loads, asks a failed page again and stops at the end', async () => {
    const { backend, list, state } = listOver([1, 2, 3])
    await Promise.all([list.reload(), list.loadMore()])
    expect(state()).toBe('12 more')
    backend.failures = 1
    await list.loadMore()
    expect(state()).toBe('12 failed')
    await list.loadMore()
    await list.loadMore()
    expect([state(), backend.asked]).toEqual(['123 noMore', [1, 2, 2]])
  })

  test('drops the answer of a load that a reload has overtaken', async () => {
    const { backend, list, state } = listOver([1, 2, 3])
    await list.reload()
    const late = list.loadMore()
    backend.ids = []
    await Promise.all([list.reload(), late])
    expect(state()).toBe(' empty')
  })

  test('skips nothing after a deletion', async () => {
    const { backend, list, state } = listOver([1, 2, 3, 4, 5, 6, 7])
    await list.reload()
    await list.loadMore()
    backend.ids = [2, 3, 4, 5, 6, 7]
    await list.remove(1)
    await list.loadMore()
    expect(state()).toBe('234567 noMore')
  })

  test('skips nothing after an item has left only the backend', async () => {
    const { backend, list, state } = listOver([1, 2, 3, 4, 5])
    await list.reload()
    backend.ids = [2, 3, 4, 5]
    await list.catchUp()
    await list.loadMore()
    expect(state()).toBe('12345 noMore')
  })
})
