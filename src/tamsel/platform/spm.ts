/**
 * Share links. Each carries one query value, `spm`: sharer, page code, item, platform and way of sharing.
 * "12.2.345.4.1" is member 12 forwarding goods 345 from the app.
 */
import { setStorage } from '@/kit/storage'
import type { Id } from '@/tamsel/request'
import { go } from '@/tamsel/router'
import { HOME_PAGE } from '@/tamsel/router/paths'
import { useUserStore } from '@/tamsel/stores/user'
import { platformName } from './name'

export const SHARE_PAGE = {
  HOME: { code: '1', name: '首页', page: HOME_PAGE },
  GOODS: { code: '2', name: '普通商品页', page: '/pages/goods/index' },
  GROUPON_GOODS: { code: '3', name: '拼团商品页', page: '/pages/goods/groupon' },
  SECKILL_GOODS: { code: '4', name: '秒杀商品页', page: '/pages/goods/seckill' },
  GROUPON_JOIN: { code: '5', name: '参与拼团页', page: '/pages/activity/groupon/detail' },
  POINT_GOODS: { code: '6', name: '积分商品页', page: '/pages/goods/point' },
} as const

// Links name these by their place, counted from 1: the order is fixed.
export const SHARE_PLATFORMS = ['H5', 'WechatOfficialAccount', 'WechatMiniProgram', 'App'] as const
export const SHARE_FROM = ['forward', 'poster', 'link'] as const

export type ShareMethod = (typeof SHARE_FROM)[number]

const NOBODY = '0'
const NO_ITEM = '0'

export interface SpmParams {
  /** Given, the link names no sharer. */
  shareId?: Id
  page?: (typeof SHARE_PAGE)[keyof typeof SHARE_PAGE]['code']
  /** The id of what the page shows. */
  query?: Id
  from?: ShareMethod
}

export function buildSpm({ shareId, page = SHARE_PAGE.HOME.code, query = NO_ITEM, from = 'forward' }: SpmParams = {}) {
  const { isLogin, userInfo } = useUserStore()
  const sharer = (shareId === undefined && isLogin && userInfo.id) || NOBODY
  const platform = (SHARE_PLATFORMS as readonly string[]).indexOf(platformName()) + 1
  return `spm=${[sharer, page, query, platform, SHARE_FROM.indexOf(from) + 1].join('.')}`
}

/** What a link says of itself. */
interface SpmInfo {
  spm: string
  shareId: string
  /** Empty when the link names no shared page. */
  page: string
  query: { id?: string }
  platform?: (typeof SHARE_PLATFORMS)[number]
  from?: (typeof SHARE_FROM)[number]
}

/** Follows an incoming link: remembers its sharer and opens its page over the home page. */
export function decryptSpm(spm: string): SpmInfo {
  const [shareId = '', code, id, platform, from] = spm.split('.')
  const page = Object.values(SHARE_PAGE).find(shared => shared.code === code)?.page ?? ''
  const showsItem = page !== '' && page !== SHARE_PAGE.HOME.page
  const query = showsItem ? { id } : {}

  if (shareId && shareId !== NOBODY) setStorage('shareId', shareId)
  if (showsItem) go(page, query)
  return {
    spm,
    shareId,
    page,
    query,
    platform: SHARE_PLATFORMS[Number(platform) - 1],
    from: SHARE_FROM[Number(from) - 1],
  }
}
