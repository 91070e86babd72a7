import type { ActivityGoodsFields } from '@/tamsel/api/promotion/activity'
import { type Id, type PageQuery, type PageResult, request, requestList } from '@/tamsel/request'

export interface PointActivity {
  id: number
  name: string
  spuId: number
  /** What one piece costs: points, and `price` in cash on top. */
  point: number
  price: number
  /** What is left of `totalStock`. */
  stock: number
  totalStock: number
  /** Pieces in one order. */
  singleLimitCount?: number
  /** `count` is how many pieces one member may exchange in all. */
  products: { skuId: number; point: number; price: number; stock: number; count: number }[]
}

export type PointActivityRow = Omit<PointActivity, 'products'> & ActivityGoodsFields

export const getPointActivityPage = (params: PageQuery) =>
  request<PageResult<PointActivityRow>>({ url: 'promotion/point-activity/page', method: 'GET', params })

/** `ids` are joined by ",". */
export const getPointActivityListByIds = (ids: string) =>
  requestList<PointActivityRow>({ url: '/promotion/point-activity/list-by-ids', method: 'GET', params: { ids } })

export const getPointActivity = (id: Id) =>
  request<PointActivity>({ url: 'promotion/point-activity/get-detail', method: 'GET', params: { id } })
