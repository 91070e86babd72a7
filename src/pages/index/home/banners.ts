import type { DiyComponent, DiyTemplatePage } from '@/tamsel/api/promotion/diy'
import { isRecord } from '@/tamsel/helper/record'
import { onlyText } from '@/tamsel/helper/text'
import { cdn } from '@/tamsel/router/url'

const BANNER_IMAGE_KEYS = ['imgUrl', 'imageUrl', 'image', 'picUrl', 'src']
const BANNER_LINK_KEYS = ['url', 'link', 'linkUrl']
const BANNER_PAGE_LINK_PATTERN = /^\/pages\/[a-z0-9_/-]+(?:\?[a-z0-9_=&%+.,:-]*)?$/i

const SLOW_PHONE_LEVEL = 5
const RIPPLE_LEAD_MS = 280

export const HOME_BANNER_DEFAULT_TARGET = '/pages/activity/fun-game?navCapsule=game'

export interface HomeBanner {
  key: string
  src: string
  /** Empty when the banner has no safe link. */
  target: string
}

/** Older templates hold the list of blocks itself. */
interface HomeTemplate {
  home?: DiyTemplatePage | DiyComponent[]
}

export const HOME_FALLBACK_BANNER: HomeBanner = {
  key: 'home-banner-fallback',
  src: '/static/home-design/home-banner.webp',
  target: '',
}

/** A page of the app, or an https address without credentials; anything else gives the empty text. */
export function safeBannerLink(value: unknown) {
  const link = onlyText(value)
  if (BANNER_PAGE_LINK_PATTERN.test(link)) return link
  try {
    const { protocol, username, password, href } = new URL(link)
    return protocol === 'https:' && !username && !password ? href : ''
  } catch {
    return ''
  }
}

function readBanner(item: unknown): Record<string, unknown> & Omit<HomeBanner, 'key'> {
  if (!isRecord(item)) return { src: onlyText(item), target: '' }
  const first = (keys: string[], read: (value: unknown) => string) => keys.map(key => read(item[key])).find(Boolean)
  return {
    ...item,
    src: first(BANNER_IMAGE_KEYS, onlyText) ?? '',
    target: first(BANNER_LINK_KEYS, safeBannerLink) ?? '',
  }
}

/** The items of the template's first carousel that have a picture. */
export function parseHomeBanners({ home }: HomeTemplate) {
  const blocks = Array.isArray(home) ? home : home?.data
  const items = Array.isArray(blocks) && blocks.find(block => block?.id === 'Carousel')?.property?.items
  return Array.isArray(items) ? items.map(readBanner).filter(({ src }) => src) : []
}

/** What the swiper shows: never nothing. */
export function homeBanners(template: HomeTemplate): HomeBanner[] {
  const banners = parseHomeBanners(template).map((banner, position) => ({
    ...banner,
    key: String(banner.id || banner.key || `${banner.src}-${position}`),
    src: cdn(banner.src),
  }))
  return banners.length > 0 ? banners : [HOME_FALLBACK_BANNER]
}

/** A tapped banner shows a ripple before its page opens, except on a phone that is known to be slow. */
export function bannerMotionPolicy(benchmarkLevel = -1) {
  const isSlow = benchmarkLevel >= 0 && benchmarkLevel <= SLOW_PHONE_LEVEL
  return { ripple: !isSlow, delayMs: isSlow ? 0 : RIPPLE_LEAD_MS }
}
