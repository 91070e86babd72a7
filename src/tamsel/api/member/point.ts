import { withPlainQuery } from '@/tamsel/api/plain-query'
import { type Id, type PageQuery, type PageResult, request } from '@/tamsel/request'

export interface PointRecord {
  id: Id
  title: string
  description?: string
  /** Negative when points were spent. */
  point: number
  createTime: number | string
}

export type PointRecordQuery = PageQuery & {
  /** Only points earned, or only points spent; both when absent. */
  addStatus?: boolean | 'true' | 'false'
  /** "2026-07-01 00:00:00" */
  'createTime[0]'?: string
  'createTime[1]'?: string
}

export const getPointRecordPage = (query: PointRecordQuery) =>
  request<PageResult<PointRecord>>({ url: withPlainQuery('/member/point/record/page', query) })
