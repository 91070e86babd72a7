/*
 * Reads and clears the member's browsing history, whose records are favourite records with an
 * introduction added.
 */
import { NO_LOADING, success } from '@/tamsel/api/options'
import type { FavoriteRecord } from '@/tamsel/api/product/favorite'
import { type Id, type PageQuery, type PageResult, request } from '@/tamsel/request'

export interface BrowseHistoryRecord extends FavoriteRecord {
  introduction: string
}

/**
 * Removes the entries of the given goods, so it needs their `spuId` values and not the `id` of the
 * records.
 */
export const deleteBrowseHistory = (spuIds: readonly Id[]) =>
  request<boolean>({
    url: '/product/browse-history/delete',
    method: 'DELETE',
    data: { spuIds },
    custom: success('删除成功'),
  })

/**
 * Takes no ids: unlike `deleteBrowseHistory`, it isn't limited to chosen goods.
 */
export const cleanBrowseHistory = () =>
  request<boolean>({ url: '/product/browse-history/clean', method: 'DELETE', custom: success('清空成功') })

export const getBrowseHistoryPage = (data: PageQuery) =>
  request<PageResult<BrowseHistoryRecord>>({
    url: '/product/browse-history/page',
    method: 'GET',
    data,
    custom: NO_LOADING,
  })
