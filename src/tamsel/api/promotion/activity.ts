import { type Id, requestList } from '@/tamsel/request'

export interface GoodsActivity {
  id: number
  /** See `PROMOTION_TYPE`. */
  type: number
  name: string
}

/** What lists of activities carry of the goods item, so that a card can be drawn without asking for it. */
export interface ActivityGoodsFields {
  picUrl: string
  introduction: string
  marketPrice: number
}

export const getActivityListBySpuId = (spuId: Id) =>
  requestList<GoodsActivity>({ url: '/promotion/activity/list-by-spu-id', method: 'GET', params: { spuId } })
