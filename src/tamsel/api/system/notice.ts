/*
 * Lists a member's notices, opens one, and tracks which are unread. The unread list and count are
 * separate requests, so after `markRead` a caller has to fetch them again to see the change.
 */
import { LOGIN_SILENT, NO_LOADING, SILENT } from '@/tamsel/api/options'
import { type Id, type PageQuery, type PageResult, request, requestList } from '@/tamsel/request'

export interface Notice {
  id: Id
  title: string
  /** HTML, or plain text with line breaks. */
  content?: string
  createTime?: number | string
  readStatus?: boolean
}

export const getPage = (params: Partial<PageQuery> = {}) =>
  request<PageResult<Notice>>({ url: '/system/notice/my-page', params, custom: SILENT })

export const getDetail = (id: Id) =>
  request<Notice>({ url: '/system/notice/my-get', params: { id }, custom: NO_LOADING })

export const getUnreadList = (size = 10) =>
  requestList<Notice>({ url: '/system/notice/get-unread-list', params: { size }, custom: LOGIN_SILENT })

export const getUnreadCount = () => request<number>({ url: '/system/notice/get-unread-count', custom: LOGIN_SILENT })

/**
 * The ids travel in the query, not in a body: `[3, 5]` becomes `ids=3,5` before URL encoding.
 */
export const markRead = (ids: readonly Id[]) =>
  request<boolean>({
    url: '/system/notice/update-read',
    method: 'PUT',
    params: { ids: ids.join(',') },
    custom: LOGIN_SILENT,
  })
