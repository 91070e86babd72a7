/*
 * Covers daily sign-in: the reward list, the member's summary, the sign-in itself and the page of
 * past records. The result types build on each other, from reward to result to stored record.
 */
import { withPlainQuery } from '@/tamsel/api/plain-query'
import { type Id, type PageQuery, type PageResult, request, requestList } from '@/tamsel/request'

/** The reward for the nth day in a row. */
export interface SignInConfig {
  day: number
  point: number
}

export interface SignInSummary {
  continuousDay: number
  totalDay: number
  todaySignIn: boolean
}

export interface SignInResult extends SignInConfig {
  experience?: number
}

export interface SignInRecord extends SignInResult {
  id: Id
  createTime: number | string
}

export const getSignInConfigList = () => requestList<SignInConfig>({ url: '/member/sign-in/config/list' })

export const getSignInRecordSummary = () => request<SignInSummary>({ url: '/member/sign-in/record/get-summary' })

/**
 * Sends no body; the answer carries `day` and `point` as in `SignInConfig`, and perhaps
 * `experience`.
 */
export const createSignInRecord = () => request<SignInResult>({ url: '/member/sign-in/record/create', method: 'POST' })

/** @public */
export const getSignRecordPage = (query: PageQuery) =>
  request<PageResult<SignInRecord>>({ url: withPlainQuery('/member/sign-in/record/page', query) })
