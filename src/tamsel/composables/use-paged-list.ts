import { computed, type Ref, ref } from 'vue'
import { latestOnly } from '@/tamsel/helper/async'
import { sameId } from '@/tamsel/helper/id'
import { dataOf } from '@/tamsel/request/answer'
import type { Answer, Id, PageQuery, PageResult } from '@/tamsel/request/types'

/** A load ends in one of four states: there is more, there is no more, there is nothing at all, or it failed. */
export type PagedListStatus = 'loading' | 'more' | 'noMore' | 'empty' | 'failed'

/**
 * A list that grows page by page; it loads nothing until `reload` or `loadMore` is called. An item that comes twice,
 * because the list has shifted meanwhile, keeps its place and takes the newer fields.
 */
export function usePagedList<Item extends { id: Id }>(
  fetchPage: (page: PageQuery) => Promise<Answer<PageResult<Item>>>,
  { pageSize = 10 } = {},
) {
  const items = ref([]) as Ref<Item[]>
  const total = ref(0)
  const status = ref<PagedListStatus>('loading')
  const loads = latestOnly()
  /** The page that `loadMore` asks for; a failed page stays the next one. */
  let nextPageNo = 1
  let running: Promise<void> | undefined

  function merge(page: Item[]) {
    const known = items.value.map(item => page.find(({ id }) => sameId(id, item.id)) ?? item)
    return [...known, ...page.filter(item => !known.includes(item))]
  }

  async function fetchAndApply(pageNo: number, replaces: boolean, isLatest: () => boolean) {
    const page = await dataOf(fetchPage({ pageNo, pageSize }))
    if (!isLatest()) return
    running = undefined
    if (!page) {
      status.value = 'failed'
      return
    }
    const list = page.list ?? []
    items.value = replaces ? list : merge(list)
    total.value = Number(page.total) || 0
    nextPageNo = pageNo + 1
    if (items.value.length === 0) status.value = 'empty'
    else status.value = list.length > 0 && pageNo * pageSize < total.value ? 'more' : 'noMore'
  }

  function load(pageNo: number, replaces = pageNo === 1) {
    nextPageNo = pageNo
    status.value = 'loading'
    running = fetchAndApply(pageNo, replaces, loads.begin())
    return running
  }

  /** Starts again from the first page. What is on screen stays until the answer comes, unless `clear` is set. */
  function reload({ clear = false } = {}) {
    if (clear) items.value = []
    return load(1)
  }

  /** For reaching the bottom and for the retry button. It joins a load that is running. */
  async function loadMore() {
    if (running) await running
    else if (status.value !== 'noMore' && status.value !== 'empty') await load(nextPageNo)
  }

  const lastPageNo = () => Math.max(1, nextPageNo - 1)

  /** After a deletion the backend's pages have moved up by one, so the last page read is read again. */
  function remove(id: Id) {
    items.value = items.value.filter(item => !sameId(item.id, id))
    return load(lastPageNo())
  }

  /** The same for an item that has left the backend's list but stays on screen. */
  async function catchUp() {
    if (status.value !== 'noMore') await load(lastPageNo(), false)
  }

  return {
    items,
    total,
    status,
    /** Nothing to show yet: time for the skeleton. */
    isFirstLoad: computed(() => status.value === 'loading' && items.value.length === 0),
    reload,
    loadMore,
    remove,
    catchUp,
  }
}
