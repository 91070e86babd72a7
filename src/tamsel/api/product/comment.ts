/*
 * Reads the comments on one goods item, a page at a time and narrowed by a filter code.
 */
import { SILENT } from '@/tamsel/api/options'
import { type Id, type PageResult, request } from '@/tamsel/request'

/**
 * These are filter codes and not star counts: 3 asks for the bad comments, while a `scores` of 3
 * means three stars.
 */
export const COMMENT_FILTER = { ALL: 0, GOOD: 1, NEUTRAL: 2, BAD: 3 } as const

export interface GoodsComment {
  id: number
  spuId: number
  userNickname: string
  userAvatar: string
  /** 1 to 5 stars. */
  scores: number
  content: string
  picUrls: string[]
  createTime: number
  /** Set when the merchant has replied. */
  replyTime: number | null
  replyContent: string
}

/** `type` is one of `COMMENT_FILTER`. */
export const getCommentPage = (spuId: Id, pageNo: number, pageSize: number, type: number) =>
  request<PageResult<GoodsComment>>({
    url: '/product/comment/page',
    method: 'GET',
    params: { spuId, pageNo, pageSize, type },
    custom: SILENT,
  })
