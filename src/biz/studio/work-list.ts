// What the pages that show works have in common.
import { previewImage } from '@/kit/preview'
import { itemsOf } from '@/tamsel/helper/list'
import { type Id, Refusal } from '@/tamsel/request'
import { openPage } from '@/tamsel/router'
import { cdn } from '@/tamsel/router/url'
import { type AiOrder, type AiOrderPage, ThirdPartyApi } from './api'
import { CREATION_PAGE } from './regenerate'
import { normalizeAiWork } from './work-view'

export const WORKS_PAGE = '/pages/ai-works/index'

/** How often a work that is being made is asked for again. */
export const WORK_REFRESH_MS = 8000

/** A page of works as a list shows it. A total of 0 beside rows means that the backend has not counted. */
export const workViewsOf = (page: AiOrderPage | null, prepare = (order: AiOrder) => order) => ({
  list: itemsOf<AiOrder>(page?.list).map(order => normalizeAiWork(prepare(order))),
  total: Number(page?.total) || undefined,
})

/** The newest hundred, which is what materials are taken from. */
export async function fetchCompletedWorks() {
  return workViewsOf(await ThirdPartyApi.getGenerateList({ pageNo: 1, pageSize: 100, status: 'completed' })).list
}

async function isGone(id: Id) {
  try {
    return !(await ThirdPartyApi.getGenerateDetail(id))?.id
  } catch (error) {
    if (!(error instanceof Refusal)) return false
    // Whoever is refused everything has not lost this work.
    return ThirdPartyApi.getGenerateList({ pageNo: 1, pageSize: 1 }).then(
      () => true,
      () => false,
    )
  }
}

/** It also resolves when the work is gone already, for the answer to a former try may have been lost. */
export async function deleteWork(id: Id) {
  try {
    await ThirdPartyApi.deleteGenerateOrder(id)
  } catch (error) {
    if (!(await isGone(id))) throw error
  }
}

/** The studio's pages open each other past the router's login guard: each meets a visitor in its own way. */
export function openWork(id: Id | undefined, source?: 'inspiration') {
  if (id) void openPage('/pages/work-detail/index', { id, ...(source && { source }) })
}

export const startCreating = () => openPage(CREATION_PAGE, { feature: 'image' })

export const previewPictures = (pictures: string[], current = 0) =>
  previewImage({ urls: pictures.map(picture => cdn(picture)), current })
