import { SILENT } from '@/tamsel/api/options'
import type { StoreRecord } from '@/tamsel/api/product/store'
import type { RewardActivity } from '@/tamsel/api/promotion/reward-activity'
import { type Id, type PageQuery, type PageResult, request, requestList } from '@/tamsel/request'

export const SPU_STATUS = { OFF_SALE: 0, ON_SALE: 1 } as const

/** A SKU's `promotionType`. These are not the numbers of `PROMOTION_TYPE`, where 4 is the points mall. */
export const SETTLEMENT_PROMOTION = { LIMITED_TIME: 4, MEMBER: 6 } as const

/** Under `computeComboMode` 2, compute may pay up to `computeComboRate` percent of the price. */
export const COMPUTE_COMBO_MODE = { OWN_RATE: 2 } as const

export interface SkuPropertyValue {
  propertyId: number
  propertyName: string
  valueId: number
  valueName: string
}

/** A reduced price that settlement grants by itself. A `promotionPrice` of 0 means none. */
export interface SkuPromotion {
  promotionType?: number | null
  promotionPrice?: number | null
  promotionId?: number | null
  promotionEndTime?: number | null
}

export interface GoodsSku extends SkuPromotion {
  id: number
  properties: SkuPropertyValue[]
  price: number
  marketPrice: number
  stock: number
  picUrl: string

  // Set on the phone.
  /** What one piece of points goods costs: points, and cash on top. */
  point?: number
  pointPrice?: number
  /** The count chosen in the goods SKU picker. */
  goods_num?: number
  /** The count chosen in the group-buy and flash-sale SKU pickers. */
  count?: number
}

/** An item names its store by a record or by flat fields; `attachProductStore` reads both. */
export interface GoodsStoreFields {
  store?: Partial<StoreRecord> | null
  storeId?: number
  storeName?: string
  storeLogo?: string
  storeOfficial?: boolean
  supplierId?: number
  brandId?: number
}

export interface GoodsSpu extends GoodsStoreFields, Pick<SkuPromotion, 'promotionType' | 'promotionPrice'> {
  id: number
  name: string
  introduction: string
  picUrl: string
  sliderPicUrls: string[]
  /** HTML from outside. */
  description: string
  price: number
  marketPrice: number
  /** 0 or less is sold out. */
  stock: number
  salesCount: number
  /** How often points goods were exchanged. */
  sales?: number
  sales_show_type?: string
  stock_show_type?: string
  categoryId: number
  deliveryTypes: number[]
  computeComboMode?: number | null
  computeComboRate?: number | null
  skus: GoodsSku[]

  // Set on the phone.
  favorite?: boolean
  rewardActivity?: SettlementReward | null
  /** "seckill" on the flash-sale goods page, the points type of `PROMOTION_TYPE` on the points goods page. */
  activity_type?: 'seckill' | number
}

/** The reward activity as settlement names it; its times come from `getRewardActivity`. */
export type SettlementReward = Pick<RewardActivity, 'id'> & Partial<RewardActivity>

export interface SettlementProduct {
  /** The SPU. */
  id: number
  skus: (SkuPromotion & { id: number })[]
  rewardActivity?: SettlementReward | null
}

export type SpuSortField = 'price' | 'salesCount' | 'createTime'

export type SpuPageQuery = PageQuery & {
  sortField?: SpuSortField
  sortAsc?: boolean
  categoryId?: Id
  /** Joined by ",". */
  categoryIds?: string
  /** Joined by ",". */
  ids?: string
  keyword?: string
  storeId?: Id
}

export const getSpuListByIds = (ids: readonly Id[] | string) =>
  requestList<GoodsSpu>({
    url: '/product/spu/list-by-ids',
    method: 'GET',
    params: { ids: typeof ids === 'string' ? ids : ids.join(',') },
    custom: SILENT,
  })

/** `spuIds`: one id, or several joined by ",". */
export const getSettlementProduct = (spuIds: Id) =>
  requestList<SettlementProduct>({
    url: '/trade/order/settlement-product',
    method: 'GET',
    params: { spuIds },
    custom: SILENT,
  })

export const getSpuPage = (params: SpuPageQuery) =>
  request<PageResult<GoodsSpu>>({ url: '/product/spu/page', method: 'GET', params, custom: SILENT })

export const getSpuDetail = (id: Id) =>
  request<GoodsSpu>({ url: '/product/spu/get-detail', method: 'GET', params: { id }, custom: SILENT })
