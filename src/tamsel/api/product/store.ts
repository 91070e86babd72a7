/*
 * Reads the list of stores, and a single store together with the decoration of its storefront.
 */
import { SILENT } from '@/tamsel/api/options'
import { type Id, request, requestList } from '@/tamsel/request'

export interface StoreRecord {
  id: number
  supplierId: number | null
  name: string
  logo: string | null
  description: string
  official: boolean
  selfOperated: boolean
  serviceTags: string[] | null
  rating?: number | null
  salesCount?: number | null
}

export interface StorefrontBlock {
  /** "goods" and "banner" are drawn; the backend may know others. */
  type: string
  title?: string
  /**
   * Only ids, so the goods themselves have to be loaded separately, for example with
   * `getSpuListByIds`.
   */
  spuIds?: Id[]
  image?: string
}

export interface StoreDecoration {
  themeColor: string | null
  announcement: string | null
  hero: { image?: string; title?: string; subtitle?: string } | null
  blocks: StorefrontBlock[] | null
}

/**
 * Either half may be absent, null or incomplete, so a page needs a fallback for each field, even
 * for those that `StoreRecord` declares as required.
 */
export interface StorefrontAnswer {
  store?: Partial<StoreRecord> | null
  decoration?: Partial<StoreDecoration> | null
}

export const getStoreList = () =>
  requestList<StoreRecord>({ url: '/product/store/list', method: 'GET', custom: SILENT })

export const getStorefront = (id: Id) =>
  request<StorefrontAnswer>({ url: '/product/store/get', method: 'GET', params: { id }, custom: SILENT })
