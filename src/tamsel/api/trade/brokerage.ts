import { withPlainQuery } from '@/tamsel/api/plain-query'
import { type Id, type PageQuery, type PageResult, request } from '@/tamsel/request'

/** Records carry the type as a number; the withdrawal form sends it as text. */
export const WITHDRAW_TYPE = {
  WALLET: 1,
  BANK: 2,
  WECHAT_QR: 3,
  ALIPAY_QR: 4,
  WECHAT_BALANCE: 5,
  ALIPAY_BALANCE: 6,
} as const

/** Of commission withdrawals and of the wallet's cash-outs alike. */
export const WITHDRAW_STATUS = { IN_REVIEW: 0, APPROVED: 10, PAID: 11, REJECTED: 20, FAILED: 21 } as const

/** Lists commission withdrawals. The request that files one names no source. */
export const COMMISSION_WITHDRAW_SOURCE = 1

/** Any other state is a record that was cancelled. */
export const BROKERAGE_RECORD_STATUS = { PENDING: 0, SETTLED: 1 } as const

export const BROKERAGE_BIZ_TYPE = { ORDER: 1 } as const

export interface BrokerageUser {
  brokerageEnabled: boolean
  /** Can be withdrawn now. */
  brokeragePrice: number
  frozenPrice: number
}

export interface BrokerageSummary {
  brokeragePrice: number
  frozenPrice: number
  yesterdayPrice: number
  withdrawPrice: number
  firstBrokerageUserCount: number
  secondBrokerageUserCount: number
}

export interface BrokerageRecord {
  id: Id
  title: string
  /** Below 0 for commission that was taken back or withdrawn. */
  price: number
  status: number
  statusName: string
  bizType: number
  bizId: Id
  createTime: number
}

export interface BrokerageWithdraw {
  id: Id
  type: number
  typeName: string
  price: number
  status: number
  statusName: string
  payTransferId?: Id | null
  transferChannelMchId?: string
  transferChannelPackageInfo?: string
  createTime: number
}

export interface BrokerageWithdrawDraft {
  type: number | string
  price: number
  userAccount?: string
  userName?: string
  qrCodeUrl?: string
  bankName?: string
  bankAddress?: string
  transferChannelCode?: string
}

export interface BrokerageRankEntry {
  avatar: string
  nickname: string
  /** In the ranking by commission. */
  brokeragePrice?: number
  /** In the ranking by team size. */
  brokerageUserCount?: number
}

export interface BrokerageTeamMember extends Required<BrokerageRankEntry> {
  brokerageOrderCount: number
  brokerageTime: number
}

type LedgerQuery = PageQuery & { 'createTime[0]'?: string; 'createTime[1]'?: string }

export type BrokerageRecordQuery = LedgerQuery & { bizType?: number; status?: number }

export type BrokerageRankQuery = PageQuery & { 'times[0]': string; 'times[1]': string }

export type BrokerageTeamQuery = PageQuery & {
  level: number
  nickname?: string
  'sortingField.field'?: 'userCount' | 'price' | 'orderCount' | ''
  'sortingField.order'?: 'asc' | 'desc' | ''
}

/** The first and the last millisecond of this month, or of that of another day, in local time. */
export function currentMonthRange(today = new Date()): [start: Date, end: Date] {
  const monthStart = (monthsAhead: number) => new Date(today.getFullYear(), today.getMonth() + monthsAhead)
  return [monthStart(0), new Date(monthStart(1).getTime() - 1)]
}

/** The same for a week, from Monday to Sunday. */
export function currentWeekRange(today = new Date()): [start: Date, end: Date] {
  const monday = today.getDate() - ((today.getDay() + 6) % 7)
  const dayStart = (day: number) => new Date(today.getFullYear(), today.getMonth(), day)
  return [dayStart(monday), new Date(dayStart(monday + 7).getTime() - 1)]
}

const getPage = <Item>(path: string, query: Record<string, number | string | undefined>) =>
  request<PageResult<Item>>({ url: withPlainQuery(path, query), method: 'GET' })

/** @public */
export const bindBrokerageUser = (data: { bindUserId: Id }) =>
  request<boolean>({ url: '/trade/brokerage-user/bind', method: 'PUT', data })

export const getBrokerageUser = () => request<BrokerageUser | null>({ url: '/trade/brokerage-user/get', method: 'GET' })

export const getBrokerageUserSummary = () =>
  request<BrokerageSummary>({ url: '/trade/brokerage-user/get-summary', method: 'GET' })

export const getBrokerageRecordPage = (query: BrokerageRecordQuery) =>
  getPage<BrokerageRecord>('/trade/brokerage-record/page', query)

export const createBrokerageWithdraw = (data: BrokerageWithdrawDraft) =>
  request<Id>({ url: '/trade/brokerage-withdraw/create', method: 'POST', data })

export const getBrokerageWithdrawPage = (query: LedgerQuery & { source?: number }) =>
  getPage<BrokerageWithdraw>('/trade/brokerage-withdraw/page', query)

export const getBrokerageWithdraw = (id: Id) =>
  request<BrokerageWithdraw>({ url: '/trade/brokerage-withdraw/get', method: 'GET', params: { id } })

export const getProductBrokeragePrice = (spuId: Id) =>
  request<{ brokerageMinPrice: number; brokerageMaxPrice: number }>({
    url: '/trade/brokerage-record/get-product-brokerage-price',
    method: 'GET',
    params: { spuId },
  })

/** The member's place in the ranking; 0 or nothing when unranked. */
export const getRankByPrice = ({ times: [start, end] }: { times: readonly [start: string, end: string] }) =>
  request<number | null>({ url: `/trade/brokerage-user/get-rank-by-price?times=${start}&times=${end}`, method: 'GET' })

export const getBrokerageUserChildSummaryPageByPrice = (query: BrokerageRankQuery) =>
  getPage<BrokerageRankEntry>('/trade/brokerage-user/rank-page-by-price', query)

export const getBrokerageUserRankPageByUserCount = (query: BrokerageRankQuery) =>
  getPage<BrokerageRankEntry>('/trade/brokerage-user/rank-page-by-user-count', query)

export const getBrokerageUserChildSummaryPage = (params: BrokerageTeamQuery) =>
  request<PageResult<BrokerageTeamMember>>({ url: '/trade/brokerage-user/child-summary-page', method: 'GET', params })
