import type { PagedList } from './use-paged-list'

const NEAR_END_PX = 50

/** The scroll listener for a list in a box of its own. A page that has failed waits for a tap on its retry. */
export function loadAtEnd(list: Pick<PagedList<unknown>, 'end' | 'loadMore'>, { target }: Event) {
  const { scrollTop, clientHeight, scrollHeight } = target as HTMLElement
  if (list.end === 'more' && scrollTop + clientHeight >= scrollHeight - NEAR_END_PX) void list.loadMore()
}
