/*
 * Reads flash-sale activities and the daily time slots they run in. A slot's `id` from
 * `getSeckillConfigList` serves as the `configId` that the paged list requires. List rows leave
 * out the per-SKU `products`, so a screen that lets the member pick a SKU has to load the activity
 * through `getSeckillActivity`.
 */
import type { ActivityGoodsFields } from '@/tamsel/api/promotion/activity'
import { type Id, type PageQuery, type PageResult, request, requestList } from '@/tamsel/request'

/** A time slot of every day. */
export interface SeckillConfig {
  id: number
  /** Times of day: "08:00" or "23:59:59". */
  startTime: string
  endTime: string
  sliderPicUrls: string[]
}

export interface SeckillActivity {
  id: number
  name: string
  spuId: number
  /**
   * A number, whereas a slot's `startTime` is text such as "08:00"; the two cannot be compared
   * without conversion.
   */
  startTime: number
  endTime: number
  seckillPrice: number
  /** What is left of `totalStock`. */
  stock: number
  totalStock: number
  unitName: string
  /** Pieces in one order. */
  singleLimitCount?: number
  /** Pieces for one member in all. */
  totalLimitCount?: number
  products: { skuId: number; seckillPrice: number; stock: number }[]
}

export type SeckillActivityRow = Omit<SeckillActivity, 'products'> & ActivityGoodsFields

export interface RunningSeckill {
  /**
   * Can be `null`, so check it before reading the slot's times.
   */
  config: SeckillConfig | null
  activities: SeckillActivityRow[]
}

export const getSeckillConfigList = () =>
  requestList<SeckillConfig>({ url: 'promotion/seckill-config/list', method: 'GET' })

/** @public */
export const getNowSeckillActivity = () =>
  request<RunningSeckill>({ url: 'promotion/seckill-activity/get-now', method: 'GET' })

export const getSeckillActivityPage = (params: PageQuery & { configId: Id }) =>
  request<PageResult<SeckillActivityRow>>({ url: 'promotion/seckill-activity/page', method: 'GET', params })

/** `ids` are joined by ",". */
export const getSeckillActivityListByIds = (ids: string) =>
  requestList<SeckillActivityRow>({ url: '/promotion/seckill-activity/list-by-ids', method: 'GET', params: { ids } })

export const getSeckillActivity = (id: Id) =>
  request<SeckillActivity>({ url: 'promotion/seckill-activity/get-detail', method: 'GET', params: { id } })
