/*
 * Covers group buying from both sides: the activities on offer, and the records of members who
 * joined a group. An activity leads to its open groups through `getHeadCombinationRecordList`,
 * which is asked by activity id, and a record's id leads on to the whole group through
 * `getCombinationRecordDetail`. Activities and records each have a `status`, but with separate
 * meanings.
 */
import type { ActivityGoodsFields } from '@/tamsel/api/promotion/activity'
import { type Id, type PageQuery, type PageResult, request, requestList } from '@/tamsel/request'

export const COMBINATION_ACTIVITY_STATUS = { RUNNING: 0 } as const
/**
 * For a record's `status` only. RUNNING is 0 here and for activities alike, so a truthiness test
 * would take a running group for one without a status.
 */
export const COMBINATION_RECORD_STATUS = { RUNNING: 0, SUCCEEDED: 1, FAILED: 2 } as const

export interface CombinationActivity {
  id: number
  name: string
  spuId: number
  status: number
  startTime: number
  endTime: number
  /** The members a group needs. */
  userSize: number
  combinationPrice: number
  price?: number
  /**
   * The group price per SKU, which may differ from the activity's own `combinationPrice`; match by
   * `skuId`.
   */
  products: { skuId: number; combinationPrice: number }[]
}

/**
 * Rows carry the goods fields for a card but no `products`, so prices per SKU have to come from
 * `getCombinationActivity`.
 */
export type CombinationActivityRow = Omit<CombinationActivity, 'products'> & ActivityGoodsFields

/** One participation in a group. The record of the group's head stands for the group. */
export interface CombinationRecord {
  id: number
  activityId: number
  nickname: string
  avatar: string
  spuName: string
  picUrl: string
  combinationPrice: number
  userSize: number
  userCount: number
  status: number
  expireTime: number
  orderId?: Id
  /** 1 or "1" marks the head in a list of members. */
  is_leader?: number | string
}

export interface CombinationRecordDetail {
  /**
   * Since the head's record stands for the group, the group's state and expiry are read here and
   * not from a member's record.
   */
  headRecord: CombinationRecord
  memberRecords: CombinationRecord[]
  /** The user's own order in this group; absent for an onlooker. */
  orderId?: Id
  goods?: { subtitle?: string }
}

export interface CombinationRecordSummary {
  avatars: string[]
  userCount: number
}

export const getCombinationActivityPage = (params: PageQuery) =>
  request<PageResult<CombinationActivityRow>>({ url: '/promotion/combination-activity/page', method: 'GET', params })

export const getCombinationActivity = (id: Id) =>
  request<CombinationActivity>({ url: '/promotion/combination-activity/get-detail', method: 'GET', params: { id } })

/** `ids` are joined by ",". */
export const getCombinationActivityListByIds = (ids: string) =>
  requestList<CombinationActivityRow>({
    url: '/promotion/combination-activity/list-by-ids',
    method: 'GET',
    params: { ids },
  })

export const getHeadCombinationRecordList = (activityId: Id, status: number, count: number) =>
  requestList<CombinationRecord>({
    url: '/promotion/combination-record/get-head-list',
    method: 'GET',
    params: { activityId, status, count },
  })

/**
 * `status` takes a value of `COMBINATION_RECORD_STATUS`; leave it out to ask without that filter,
 * since 0 means running and not "all".
 */
export const getCombinationRecordPage = (params: PageQuery & { status?: number }) =>
  request<PageResult<CombinationRecord>>({ url: '/promotion/combination-record/page', method: 'GET', params })

/**
 * Expects the id of a participation record, not that of the activity or of an order.
 */
export const getCombinationRecordDetail = (id: Id) =>
  request<CombinationRecordDetail>({ url: '/promotion/combination-record/get-detail', method: 'GET', params: { id } })

export const getCombinationRecordSummary = () =>
  request<CombinationRecordSummary>({ url: '/promotion/combination-record/get-summary', method: 'GET' })
