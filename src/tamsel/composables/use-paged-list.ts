import { type Ref, reactive, ref, toRaw } from 'vue'
import { onReachBottom, pageScrollTo, usePage } from '@/kit/pages'
import { sameId } from '@/tamsel/helper/id'
import { type Rows, rowsOf } from '@/tamsel/helper/list'
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { currentTone, type Id, type PageQuery } from '@/tamsel/request'
import { readPastWrites } from '@/tamsel/request/writes'
import { isAnswered, type LoadOptions, type LoadStatus, useLoading } from './loading'

/** What the line under the last row says. */
export type ListEnd = 'more' | 'loading' | 'noMore' | 'failed'

/** What one call may ask for when a long list is read again. */
const MOST_ROWS = 100

interface ListOptions<Item> extends LoadOptions {
  pageSize?: number
  /** What tells rows apart; their `id` when absent. Rows without either are taken as they come. */
  key?: (item: Item) => Id | undefined
  /** By `total` (the default; a short page where none is given), or only on a "short" or on an "empty" page. */
  endsOn?: 'total' | 'short' | 'empty'
  /** Off for a list in a sheet or another scroller, or one of several: its owner calls `loadMore`. */
  reachBottom?: boolean
}

export interface PagedList<Item> {
  items: Item[]
  readonly total: number
  /** "ready" while there are rows, "missing" for an empty list. */
  readonly status: LoadStatus
  readonly end: ListEnd
  /** The backend's words for the latest load that went wrong; often empty. */
  readonly message: string
  keyOf(item: Item): Id | undefined
  /** From the first page again. What is on screen stays until the answer comes, unless `clear` is set. */
  reload(options?: { clear?: boolean }): Promise<void>
  /** Quietly and in place, as `on: "show"` does it: for a list whose owner says when it loads. */
  refresh(): Promise<unknown>
  /** For another tab, filter or keyword: blank, and from the top of the page. */
  restart(): Promise<void>
  /** The next page, or the one that failed. It joins a load that is running. */
  loadMore(): Promise<void>
  /** After a deletion the backend's pages have moved up by one, so the last page read is read again. */
  remove(key: Id): Promise<void>
  /** The same for a row that has left the backend's list but stays on screen. */
  catchUp(): Promise<void>
}

function readPage<Item>(answer: Rows<Item> | null | undefined) {
  const { total } = fieldsOf(answer)
  return { rows: rowsOf(answer), total: total === null || total === undefined ? undefined : Number(total) || 0 }
}

/**
 * A list that grows page by page, for `<s-paged>` to draw: `usePagedList(page => unwrap(getPage(page)))`. A row that
 * comes twice, because the list has shifted meanwhile, keeps its place and takes the newer fields. When the list is read
 * again, `page.pageSize` covers several of its pages at once.
 */
export function usePagedList<Item>(
  fetchPage: (page: PageQuery) => Promise<Rows<Item> | null | undefined>,
  { pageSize = 10, key, endsOn = 'total', reachBottom = true, ...options }: ListOptions<NoInfer<Item>> = {},
): PagedList<Item> {
  const page = usePage()
  const items = ref([]) as Ref<Item[]>
  const total = ref(0)
  const status = ref<LoadStatus>('loading')
  const end = ref<ListEnd>('loading')
  const message = ref('')
  const { attempt, refresh } = useLoading({ status: () => status.value, reload, reread, clear }, options)
  const keyOf = key ?? ((item: Item) => fieldsOf(item).id as Id | undefined)
  /** The page that `loadMore` asks for; a failed page stays the next one. */
  let nextPageNo = 1
  /** The page that the rows on screen reach to; reading it again does not move it. */
  let lastPageNo = 1
  let running: Promise<void> | undefined

  /** Not while the pages on screen are only read again, which nobody sees. */
  const isLoading = () => end.value === 'loading'

  function clear(next: LoadStatus) {
    items.value = []
    total.value = 0
    status.value = next
    end.value = 'noMore'
    running = undefined
  }

  function merged(former: Item[], rows: Item[]) {
    const arrived = new Map(rows.map(row => [textOf(keyOf(row)), row]))
    arrived.delete('')
    const known = former.map(item => arrived.get(textOf(keyOf(item))) ?? item)
    return [...known, ...rows.filter(row => !known.includes(row))]
  }

  /** A call for several pages may be answered with fewer rows than it asked for, so only a page's worth tells. */
  function hasMore(before: number, rowCount: number, givenTotal: number | undefined) {
    if (rowCount === 0 || endsOn === 'empty') return rowCount > 0
    const isCounted = endsOn === 'total' && givenTotal !== undefined
    return isCounted ? before + Math.max(rowCount, pageSize) < givenTotal : rowCount >= pageSize
  }

  async function fetchRows(pageNo: number, size = pageSize, before = (pageNo - 1) * size) {
    const { rows, total } = readPage(await fetchPage({ pageNo, pageSize: size }))
    const present = rows.filter(row => row !== null && row !== undefined)
    return { rows: merged([], present), total, pageNo, isLast: !hasMore(before, present.length, total) }
  }

  /**
   * The first pages in as few calls as can be: 100 orders, read by fives, come back at once. It ends early where the
   * list does, and where nobody waits for it any more.
   */
  async function fetchAgain(pages: number, isWanted: () => boolean) {
    const calls = Math.ceil(pages / Math.max(1, Math.floor(MOST_ROWS / pageSize)))
    const size = Math.ceil(pages / calls) * pageSize
    const alike = currentTone()
    let rows: Item[] = []
    for (let call = 1; ; call++) {
      const answer = await alike(() => fetchRows(call, size, rows.length))
      rows = merged(rows, answer.rows)
      // A backend with a smaller limit takes more calls, but never more than there are pages.
      const isEnough = rows.length >= pages * pageSize || call >= pages
      if (isEnough || answer.isLast || !isWanted())
        return { ...answer, rows, pageNo: Math.max(1, Math.ceil(rows.length / pageSize)) }
    }
  }

  async function fetchAndApply(fetch: (isWanted: () => boolean) => ReturnType<typeof fetchRows>, replaces: boolean) {
    const outcome = await attempt(fetch)
    if (!outcome) return
    running = undefined
    message.value = outcome.status === 'ready' ? '' : outcome.message
    if (outcome.status !== 'ready') {
      if (outcome.status === 'signedOut' || (isLoading() && items.value.length === 0)) clear(outcome.status)
      else if (isLoading()) end.value = 'failed'
      return
    }
    const { rows, pageNo, isLast } = outcome.data
    // Past the proxies: a long list is walked for every page.
    items.value = replaces ? rows : merged(toRaw(items.value), rows)
    total.value = outcome.data.total ?? items.value.length
    lastPageNo = pageNo
    nextPageNo = pageNo + 1
    status.value = items.value.length > 0 ? 'ready' : 'missing'
    end.value = isLast ? 'noMore' : 'more'
  }

  function load(pageNo: number, replaces = pageNo === 1) {
    nextPageNo = pageNo
    end.value = 'loading'
    running = fetchAndApply(() => fetchRows(pageNo), replaces)
    return running
  }

  function reload({ clear: startsBlank = false } = {}) {
    if (startsBlank || status.value === 'failed') clear('loading')
    lastPageNo = 1
    return load(1)
  }

  /** As many pages as there are, with the one that is on its way: its answer may be older than the return. */
  function reread() {
    if (!isAnswered(status.value)) return reload()
    const pages = isLoading() ? Math.max(lastPageNo, nextPageNo) : lastPageNo
    running = fetchAndApply(isWanted => readPastWrites(() => fetchAgain(pages, isWanted)), true)
    return running
  }

  function restart() {
    if (reachBottom) pageScrollTo(0, { page })
    return reload({ clear: true })
  }

  async function loadMore() {
    const joins = isLoading()
    await running
    if (!joins && (end.value === 'more' || end.value === 'failed')) await load(nextPageNo)
  }

  function remove(removed: Id) {
    items.value = items.value.filter(item => !sameId(keyOf(item), removed))
    if (items.value.length === 0) status.value = 'loading'
    return load(lastPageNo)
  }

  async function catchUp() {
    if (end.value !== 'noMore') await load(lastPageNo, false)
  }

  if (reachBottom) onReachBottom(loadMore)

  const actions = { keyOf, reload, refresh, restart, loadMore, remove, catchUp }
  return reactive({ items, total, status, end, message, ...actions }) as PagedList<Item>
}
