/*
 * Reads product categories as flat lists: an entry holds its `parentId` but no children, so a tree
 * has to be assembled from them.
 */
import { requestList } from '@/tamsel/request'

export interface GoodsCategory {
  id: number
  /** 0 for a root. */
  parentId: number
  name: string
}

export const getCategoryList = () => requestList<GoodsCategory>({ url: '/product/category/list', method: 'GET' })

/** `ids` are joined by ",". */
export const getCategoryListByIds = (ids: string) =>
  requestList<GoodsCategory>({ url: '/product/category/list-by-ids', method: 'GET', params: { ids } })
