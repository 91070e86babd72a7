import { NO_LOADING } from '@/tamsel/api/options'
import type { LineProperty } from '@/tamsel/api/trade/order'
import { type Id, request } from '@/tamsel/request'

export interface CartItem {
  id: Id
  count: number
  selected: boolean
  sku: { id: Id; picUrl: string; price: number; stock: number; properties: LineProperty[] }
  /** `status` 1 is on sale. */
  spu: { id: Id; name: string; picUrl: string; status: number; stock: number; categoryId: Id }
  goods?: { image?: string }
}

/** A row turns invalid when its goods go off sale or out of stock. */
export interface Cart {
  validList?: CartItem[]
  invalidList?: CartItem[]
}

export const getCartList = () => request<Cart>({ url: '/trade/cart/list', method: 'GET', custom: NO_LOADING })

export const addCart = (data: { skuId: Id; count: number }) =>
  request<Id>({
    url: '/trade/cart/add',
    method: 'POST',
    data,
    custom: { showSuccess: true, successMsg: '已加入购物车' },
  })

export const updateCartCount = (data: { id: Id; count: number }) =>
  request<boolean>({ url: '/trade/cart/update-count', method: 'PUT', data })

export const updateCartSelected = (data: { ids: Id[]; selected: boolean }) =>
  request<boolean>({ url: '/trade/cart/update-selected', method: 'PUT', data })

/** Takes one row id, or several joined by ",". */
export const deleteCart = (ids: Id) =>
  request<boolean>({ url: '/trade/cart/delete', method: 'DELETE', params: { ids } })
