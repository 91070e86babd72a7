/*
 * Maps the type name of a page block to the Vue component that draws it and to a function that
 * builds that component's props. A caller hands `blockOfType` the type as plain text, then calls
 * the returned `props` with the block's data and styles and passes the result to `component`. The
 * keys of the table are also the source of the `DiyBlockType` union, so adding an entry extends
 * both the lookup and the type.
 */
import type { Component } from 'vue'
import type { DiyBlockStyle } from '@/tamsel/api/promotion/diy'
import CouponBlock from '../s-coupon-block/s-coupon-block.vue'
import CouponCard from '../s-coupon-card/s-coupon-card.vue'
import FloatMenu from '../s-float-menu/s-float-menu.vue'
import GoodsCard from '../s-goods-card/s-goods-card.vue'
import GoodsShelves from '../s-goods-shelves/s-goods-shelves.vue'
import GrouponBlock from '../s-groupon-block/s-groupon-block.vue'
import HotzoneBlock from '../s-hotzone-block/s-hotzone-block.vue'
import ImageBanner from '../s-image-banner/s-image-banner.vue'
import ImageBlock from '../s-image-block/s-image-block.vue'
import ImageCube from '../s-image-cube/s-image-cube.vue'
import LineBlock from '../s-line-block/s-line-block.vue'
import LiveBlock from '../s-live-block/s-live-block.vue'
import MenuButton from '../s-menu-button/s-menu-button.vue'
import MenuGrid from '../s-menu-grid/s-menu-grid.vue'
import MenuList from '../s-menu-list/s-menu-list.vue'
import NoticeBlock from '../s-notice-block/s-notice-block.vue'
import OrderCard from '../s-order-card/s-order-card.vue'
import PointBlock from '../s-point-block/s-point-block.vue'
import PopupImage from '../s-popup-image/s-popup-image.vue'
import RichtextBlock from '../s-richtext-block/s-richtext-block.vue'
import SearchBlock from '../s-search-block/s-search-block.vue'
import SeckillBlock from '../s-seckill-block/s-seckill-block.vue'
import TitleBlock from '../s-title-block/s-title-block.vue'
import UserCard from '../s-user-card/s-user-card.vue'
import VideoBlock from '../s-video-block/s-video-block.vue'
import WalletCard from '../s-wallet-card/s-wallet-card.vue'

/**
 * Each entry is called in the same way, with data and styles, whether or not its component uses
 * the styles.
 */
type Props = (data: object, styles?: DiyBlockStyle) => object

/**
 * Drops the styles, so a component registered with this never receives them as a prop.
 */
const dataOnly: Props = data => ({ data })
const withStyles: Props = (data, styles) => ({ data, styles })

/**
 * Typing `component` and `props` broadly gives the entries one common shape, so the result of a
 * lookup can be used without first narrowing it to a certain block.
 */
const block = (component: Component, props: Props) => ({ component, props })

/** They all come with the page: fetching only those it holds would cost a round trip and dozens of tiny files. */
const BLOCKS = {
  SearchBar: block(SearchBlock, data => ({ data, navbar: false })),
  NoticeBar: block(NoticeBlock, dataOnly),
  MenuSwiper: block(MenuButton, dataOnly),
  MenuList: block(MenuList, dataOnly),
  MenuGrid: block(MenuGrid, withStyles),
  Popover: block(PopupImage, dataOnly),
  FloatingActionButton: block(FloatMenu, dataOnly),
  ImageBar: block(ImageBlock, withStyles),
  Carousel: block(ImageBanner, withStyles),
  TitleBar: block(TitleBlock, dataOnly),
  MagicCube: block(ImageCube, dataOnly),
  VideoPlayer: block(VideoBlock, withStyles),
  Divider: block(LineBlock, dataOnly),
  HotZone: block(HotzoneBlock, withStyles),
  ProductCard: block(GoodsCard, withStyles),
  ProductList: block(GoodsShelves, dataOnly),
  PromotionCombination: block(GrouponBlock, withStyles),
  PromotionSeckill: block(SeckillBlock, withStyles),
  PromotionPoint: block(PointBlock, withStyles),
  MpLive: block(LiveBlock, dataOnly),
  CouponCard: block(CouponBlock, withStyles),
  PromotionArticle: block(RichtextBlock, withStyles),
  UserCard: block(UserCard, withStyles),
  UserOrder: block(OrderCard, withStyles),
  UserWallet: block(WalletCard, withStyles),
  UserCoupon: block(CouponCard, withStyles),
}

/**
 * Stays a union of the literal keys because `BLOCKS` has no type annotation; annotating it as a
 * record of strings would widen this to `string`.
 */
export type DiyBlockType = keyof typeof BLOCKS

/**
 * Looks at own keys only: with `in`, a type such as "constructor" would be found on the prototype
 * and pass for a block.
 */
const isBlockType = (type: string): type is DiyBlockType => Object.hasOwn(BLOCKS, type)

/** Nothing for a type that this version of the app does not know. */
export const blockOfType = (type: string) => (isBlockType(type) ? BLOCKS[type] : undefined)
