/*
 * Fetches the invite posters for one platform, with a login and no loading indicator; the answer
 * may be null instead of a list.
 */
import { LOGIN_NO_LOADING } from '@/tamsel/api/options'
import { type Id, request } from '@/tamsel/request'

export interface PosterEntry {
  posterId?: Id
  posterName?: string
  posterThumb?: string
  posterUrl?: string
  inviteUrl?: string
}

export const getPosterConfig = (platform: 'app' | 'h5' | 'mini') =>
  request<PosterEntry[] | null>({ url: '/member/invite/poster-config', params: { platform }, custom: LOGIN_NO_LOADING })
