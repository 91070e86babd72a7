// Settings that several kinds of blocks share. Lengths are px.

import type { CardBadge, GoodsFields } from '@/tamsel/components/s-goods-column/goods-card'
import type { Id } from '@/tamsel/request'

export interface LinkedPicture {
  imgUrl?: string
  url?: string
  /** What it shows, for screen readers. */
  title?: string
}

export interface MenuBadge {
  show?: boolean
  text?: string
  bgColor?: string
  textColor?: string
}

export interface MenuEntry {
  iconUrl?: string
  title?: string
  titleColor?: string
  subtitle?: string
  subtitleColor?: string
  url?: string
  badge?: MenuBadge
}

export interface CardSpacing {
  /** The gap between cards. */
  space?: number
  borderRadiusTop?: number
  borderRadiusBottom?: number
}

export interface BuyButton {
  /** "text" on a gradient, or "img". */
  type?: string
  text?: string
  bgBeginColor?: string
  bgEndColor?: string
  imgUrl?: string
}

export interface GoodsBlockSettings extends CardSpacing {
  layoutType?: string
  fields?: GoodsFields
  badge?: CardBadge
  btnBuy?: BuyButton
}

export interface ActivityBlockSettings extends GoodsBlockSettings {
  activityIds?: Id[]
}
