/*
 * Lists, checks, adds and removes the member's favourite goods; adding and removing also announce
 * their success.
 */
import { LOGIN, success } from '@/tamsel/api/options'
import { type Id, type PageQuery, type PageResult, request } from '@/tamsel/request'

export interface FavoriteRecord {
  id: number
  spuId: number
  spuName: string
  picUrl: string
  price: number
}

export const getFavoritePage = (params: PageQuery) =>
  request<PageResult<FavoriteRecord>>({ url: '/product/favorite/page', method: 'GET', params })

// "exits" is how the backend spells it.
export const isFavoriteExists = (spuId: Id) =>
  request<boolean>({ url: '/product/favorite/exits', method: 'GET', params: { spuId } })

/**
 * Takes the goods item's `spuId`, as the check and the removal do. A record's own `id` is a
 * different number, though the types would let it through.
 */
export const createFavorite = (spuId: Id) =>
  request<number>({
    url: '/product/favorite/create',
    method: 'POST',
    data: { spuId },
    custom: { ...LOGIN, ...success('收藏成功') },
  })

export const deleteFavorite = (spuId: Id) =>
  request<boolean>({
    url: '/product/favorite/delete',
    method: 'DELETE',
    data: { spuId },
    custom: { ...LOGIN, ...success('取消成功') },
  })
