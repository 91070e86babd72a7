import { navigateTo, reportFailedMove } from '@/kit/pages'
import { itemsOf } from '@/tamsel/helper/list'
import { withQuery } from '@/tamsel/helper/query'
import type { Id } from '@/tamsel/request'
import type { AiOrder, AiOrderPage } from './api'
import { normalizeAiWork } from './work-view'

/** A page of works as a list shows it. A total of 0 beside rows means that the backend has not counted. */
export const workViewsOf = (page: AiOrderPage | null, prepare = (order: AiOrder) => order) => ({
  list: itemsOf<AiOrder>(page?.list).map(order => normalizeAiWork(prepare(order))),
  total: Number(page?.total) || undefined,
})

/** The studio's pages open each other past the router's login guard: each meets a visitor in its own way. */
export const openStudioPage = (address: string) => void navigateTo(address).catch(reportFailedMove)

export function openWork(id: Id | undefined, source?: 'inspiration') {
  if (id) openStudioPage(withQuery('/pages/work-detail/index', { id, ...(source && { source }) }))
}
