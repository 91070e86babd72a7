import { type Id, request } from '@/tamsel/request'

export interface RewardRule {
  /** Fen or pieces, by the activity's `conditionType`. */
  limit: number
  discountPrice: number
  freeDelivery?: boolean
  description: string
}

/** A full-reduction activity: "满99元减10元". */
export interface RewardActivity {
  id: number
  title: string
  startTime: number
  endTime: number
  conditionType: 'AMOUNT' | 'COUNT'
  rules: RewardRule[]
  /** See `PRODUCT_SCOPE`. */
  productScope: number
  /** Goods ids or category ids, by `productScope`. */
  productSpuIds: number[]
}

export const getRewardActivity = (id: Id) =>
  request<RewardActivity>({ url: '/promotion/reward-activity/get', method: 'GET', params: { id } })
