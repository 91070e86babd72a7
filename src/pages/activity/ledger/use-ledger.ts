/*
 * Runs the ledger page with its three lists, one for each direction, of which one is on screen.
 * Each list draws its filter from shared choices: income and expense from the category, transfers
 * from the counterparty found by a search. The filter is read when a first page is fetched and
 * kept for the pages after it. Changing a choice therefore shows only after a reload, and a list
 * that was out of view compares filters when the page is shown again.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { onReachBottom, onShow, pageScrollTo, usePage } from '@/kit/pages'
import { type ComputeLedgerQuery, getLedger } from '@/tamsel/api/energy/asset'
import { exactQuery } from '@/tamsel/api/member/user'
import { LOGIN_NO_LOADING } from '@/tamsel/api/options'
import { refreshOnPullDown } from '@/tamsel/composables/loading'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { usePagedList } from '@/tamsel/composables/use-paged-list'
import { latestOnly } from '@/tamsel/helper/async'
import { rowsOf } from '@/tamsel/helper/list'
import { whole } from '@/tamsel/helper/number'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, isSuccess, type PageQuery, unwrap } from '@/tamsel/request'
import { NO_SUCH_USER } from '../lookup/user-lookup'

export const LEDGER_FAILED = '算力明细加载失败'

/** `title` names a record that has no readable name of its own. */
export const LEDGER_TABS = [
  { name: '获取', direction: 'INCOME', title: '获取算力' },
  { name: '消耗', direction: 'EXPENSE', title: '消耗算力' },
  { name: '传输算力', direction: 'TRANSFER', title: '传输算力' },
] as const

export const LEDGER_CATEGORIES = [
  { name: '算力活动', category: 'ACTIVITY' },
  { name: '算力补贴', category: 'SUBSIDY' },
  { name: '算力抵扣', category: 'DEDUCTION' },
] as const

/**
 * Both the size asked for and the measure of a short page in fetchLedgerPage, so the two must stay
 * one value.
 */
const PAGE_SIZE = 20
/** The counterparty after a search that found nobody. */
const NOBODY = 'nobody'

type Direction = (typeof LEDGER_TABS)[number]['direction']
type Category = (typeof LEDGER_CATEGORIES)[number]['category']
type Filter = Pick<ComputeLedgerQuery, 'category' | 'counterpartyUserId'>

async function fetchLedgerPage(direction: Direction, filter: Filter, page: PageQuery) {
  // Gives an empty list without a request, and keeps the marker out of the query.
  if (filter.counterpartyUserId === NOBODY) return undefined
  const query = { assetType: 'COMPUTE', balanceBucket: 'AVAILABLE', direction, ...filter, ...page } as const
  const data = await unwrap(getLedger(query, LOGIN_NO_LOADING))
  const list = rowsOf(data)
  // A bare list and a short page are the last, whatever total comes with them.
  const isLast = Array.isArray(data) || list.length < PAGE_SIZE
  // A total of 0 tells the paged list that nothing follows, as 19 rows under a total of 45 show.
  return { list, total: isLast ? 0 : whole(data?.total) }
}

function useLedgerTab(direction: Direction, chosenFilter: () => Filter) {
  /** Further pages continue the rows on screen, also when the search field has been emptied meanwhile. */
  let shownFilter = chosenFilter()
  const list = usePagedList(
    page => {
      // Page 1 starts a new list and takes the filter chosen now; page 2 must ask with the filter
      // of page 1, or two searches would mix in one list.
      if (page.pageNo === 1) shownFilter = chosenFilter()
      return fetchLedgerPage(direction, shownFilter, page)
    },
    { on: 'demand', member: true, refusal: 'failed', pageSize: PAGE_SIZE, reachBottom: false },
  )
  // A first page and a further page fail in different fields. The watched value is a boolean, so
  // the toast comes once, when it turns true.
  watch(
    () => list.status === 'failed' || list.end === 'failed',
    hasFailed => hasFailed && toast(list.message || LEDGER_FAILED),
  )

  // Compared as JSON because chosenFilter builds a new object at each call; an undefined
  // counterparty drops out and equals none.
  const isOutdated = () => JSON.stringify(shownFilter) !== JSON.stringify(chosenFilter())
  /** Rows stay during a reload, unless they were listed under another filter. */
  const reload = () => list.reload({ clear: isOutdated() })
  const show = () => (isOutdated() ? reload() : list.refresh())

  return { list, reload, show }
}

export function useLedger() {
  const page = usePage()
  const direction = ref<Direction>('INCOME')
  const category = ref<Category>('ACTIVITY')
  const keyword = ref('')
  const searches = latestOnly()
  // A plain variable, so setting it loads nothing: a reload of the transfers has to follow.
  let counterpartyUserId: number | typeof NOBODY | undefined

  // Before the lists, so that they are loaded for the next member without this one's search.
  onSignOut(() => {
    // Runs the synchronous watcher on keyword, which also cancels a running search and drops the
    // counterparty.
    keyword.value = ''
  })

  const tabs = {
    INCOME: useLedgerTab('INCOME', () => ({ category: category.value })),
    EXPENSE: useLedgerTab('EXPENSE', () => ({ category: category.value })),
    TRANSFER: useLedgerTab('TRANSFER', () => ({ counterpartyUserId })),
  }
  const list = computed(() => tabs[direction.value].list)
  const reload = () => tabs[direction.value].reload()

  function chooseTab(chosen: Direction) {
    direction.value = chosen
    pageScrollTo(0, { page })
    return reload()
  }

  async function chooseCategory(chosen: Category) {
    if (chosen === category.value) return
    category.value = chosen
    await reload()
  }

  function dropCounterparty() {
    // Without this, a search still on its way could set the counterparty again after the field was
    // emptied.
    searches.cancel()
    counterpartyUserId = undefined
  }

  const { run: findCounterparty, busy: isSearching } = useAction(async (text: string) => {
    const isLatest = searches.begin()
    const answer = await answerOf(exactQuery(text))
    // An overtaken or failed search leaves the earlier counterparty and its rows as they were.
    if (!isLatest() || !isSuccess(answer)) return
    const id = Number(answer.data?.userId)
    // A user without an id gives NaN here and ends as NOBODY, as does 0.
    counterpartyUserId = Number.isSafeInteger(id) && id > 0 ? id : NOBODY
    if (counterpartyUserId === NOBODY) toast(NO_SUCH_USER)
    // The transfers are reloaded whichever tab is on screen, since only they use the counterparty.
    await tabs.TRANSFER.reload()
  })

  function searchLedgerCounterparty() {
    const text = keyword.value.trim()
    // With an empty field the watcher has dropped the counterparty already, so this lists all
    // transfers.
    return text ? findCounterparty(text) : tabs.TRANSFER.reload()
  }

  // Synchronous, so that the drop comes before a search called right after the edit. Changing one
  // text into another keeps the old counterparty until a new search finds its answer.
  watch(keyword, text => text.trim() || dropCounterparty(), { flush: 'sync' })
  onShow(() => tabs[direction.value].show())
  refreshOnPullDown(reload)
  // The lists were made with reachBottom: false, so that only the one on screen goes on loading.
  onReachBottom(() => list.value.loadMore())
  onScopeDispose(searches.cancel)

  return { direction, category, keyword, list, isSearching, chooseTab, chooseCategory, searchLedgerCounterparty }
}
