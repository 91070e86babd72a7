// What a shared page says of itself: as a link, as a forwarded message and on a poster.
import type { Id } from '@/tamsel/request'
import { absoluteMediaUrl } from '@/tamsel/router/url'
import { useAppStore } from '@/tamsel/stores/app'
import { buildSpm, decryptSpm, type SpmParams } from './spm'

const LANDING_PATH = 'pages/index/index'

interface PosterGoods {
  title: string
  /** A full address: `absoluteMediaUrl(picUrl)`. */
  image: string
  /** In yuan, as it is to be read: "59.90", or "9.90 + 300 积分". */
  price: string
}

export type PosterRecord =
  | { type: 'user' }
  | ({ type: 'goods'; original_price?: string } & PosterGoods)
  | ({ type: 'groupon'; grouponNum: number } & PosterGoods)

export interface ShareInfo {
  title: string
  desc: string
  image: string
  query: string
  link: string
  path: string
  forward: { path?: string }
  poster: PosterRecord
}

interface SharedPage {
  title?: string
  desc?: string | null
  /** The stored reference, such as a `picUrl`. Other apps load it, so not what `cdn` makes of it. */
  image?: string
  params?: SpmParams
}

/** What a page hands to `s-layout`. Call it in a `computed`, so that the link names a member who signs in later. */
export function getShareInfo(
  { title, desc, image, params }: SharedPage = {},
  poster: PosterRecord = { type: 'user' },
): ShareInfo {
  const app = useAppStore()
  const { forwardInfo, linkAddress, methods } = app.platform.share
  const query = buildSpm(params)
  return {
    title: title || forwardInfo.title || app.info.name,
    desc: desc || forwardInfo.desc,
    image: absoluteMediaUrl(image || forwardInfo.image),
    query,
    link: `${linkAddress}?${query}`,
    path: LANDING_PATH,
    forward: methods.includes('forward') ? { path: `${LANDING_PATH}?${query}` } : {},
    poster,
  }
}

export const share = {
  buildSpm,
  getShareInfo,
  decryptSpm,
  /** No platform is told ahead of time: the share sheet reads a page's description at the tap. */
  updateShareInfo(_shareInfo: ShareInfo) {},
  /** Opening a link makes nobody a promoter: its sharer is only remembered. */
  bindBrokerageUser(_shareId?: Id) {},
}
