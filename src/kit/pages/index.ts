import { messages } from '../messages/state'
import { fetchAhead, fetchComponent } from './loading'
import type { Page } from './page'
import { parseQuery, splitAddress } from './query'
import { definitionOf, entries, pageShown, topPage } from './stack'

export { forgetHandovers } from './handovers'
export * from './hooks'
export * from './navigation'
export type { Page, PageWindowStyle } from './page'
export * from './query'

/** The uppermost page; nothing before the first one has loaded. Reactive. */
export const currentPage = () => topPage.value

/** The stack from the bottom up. Reactive. */
export function getCurrentPages() {
  return entries.value.map(({ url }) => {
    const [path, queryText] = splitAddress(url)
    return { url, path, query: parseQuery(queryText) }
  })
}

/** Whether one of the page's popups or a dialog lies over it. Reactive. */
export const hasOpenPopup = (page: Page) => page.closers.size > 0 || messages.questions.length > 0

/** Hears every show of every page, before the page's own hooks. */
export const onAnyPageShow = pageShown.on

/** Resolves once the page's code is here. It then opens whole, without a frame. */
export async function fetchPage(path: string) {
  const definition = definitionOf(path)
  if (definition) await fetchComponent(definition)
}

/** Fetches the code of these pages, in this order, once the page on screen has what it needs. */
export const preloadPages = (paths: string[]) =>
  fetchAhead(
    paths.flatMap(path => definitionOf(path) ?? []),
    definitionOf(topPage.value?.url ?? ''),
  )

/** Pass `usePage()` when the page may have been covered meanwhile. */
export function stopPullDownRefresh(page: Page | undefined = currentPage()) {
  if (page) page.isRefreshing = false
}

export function pageScrollTo(scrollTop: number, { smooth = false, page = currentPage() } = {}) {
  page?.scroller?.scrollTo({ top: scrollTop, behavior: smooth ? 'smooth' : 'instant' })
}

/** Renames the page in the system's navigation bar and in the browser's tab. */
export function setNavigationBarTitle(title: string, page: Page) {
  page.style = { ...page.style, title }
  if (page.isTop) document.title = title
}
