/*
 * Reads a member's team: totals for direct and indirect fans, a page of members, and the detail of
 * one. The calls ask for a login and show no loading indicator. `fansType` picks the list that
 * `getTeamPage` answers, and a fan's id leads on to `getDetail`.
 */
import { LOGIN_NO_LOADING } from '@/tamsel/api/options'
import { type Id, type PageQuery, request } from '@/tamsel/request'
import type { MemberLookup } from './user'

export const FANS_TYPE = { DIRECT: 1, INDIRECT: 2 } as const
/**
 * The union 1 | 2, derived from the object, so a new entry there widens it by itself.
 */
export type FansType = (typeof FANS_TYPE)[keyof typeof FANS_TYPE]

export const EFFECTIVE_TYPE = { EFFECTIVE: 1 } as const

export interface TeamTotals {
  fansType?: FansType
  totalNum?: number
  effectiveNum?: number
  pendingActivationNum?: number
}

export interface TeamStatistics {
  direct?: TeamTotals
  indirect?: TeamTotals
  parentNickname?: string
  /** The inviter. The three fields below are other names for it. */
  userParentId?: Id | null
  parentUserId?: Id | null
  parentId?: Id | null
  parent?: MemberLookup | null
}

export interface TeamMember {
  userId?: Id
  id?: Id
  nickname?: string
  avatar?: string
  effectiveType?: number
  /** A date text, seconds, milliseconds, or [year, month, day, hour, minute, second]. */
  createTime?: string | number | number[]
}

export interface TeamPage {
  records: TeamMember[]
  current: number
  pages: number
  total: number
}

export interface TeamMemberDetail extends MemberLookup {
  userIdentityName?: string
  descendantPendingActivationNum?: number
  pendingActivationNum?: number
}

export const getTeamStatistics = () =>
  request<TeamStatistics>({ url: '/member/fans/team-statistics', custom: LOGIN_NO_LOADING })

/**
 * A read sent as POST: paging and filters go in the body. The answer may be null, so check it
 * before reading `records`.
 */
export const getTeamPage = (data: PageQuery & { fansType: FansType; fansUserId?: string }) =>
  request<TeamPage | null>({ url: '/member/fans/team-page', method: 'POST', data, custom: LOGIN_NO_LOADING })

export const getDetail = (fansUserId: Id) =>
  request<TeamMemberDetail>({ url: '/member/fans/detail', params: { fansUserId }, custom: LOGIN_NO_LOADING })
