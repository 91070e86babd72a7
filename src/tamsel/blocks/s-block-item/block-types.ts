import { type AsyncComponentLoader, defineAsyncComponent } from 'vue'
import type { DiyBlockStyle } from '@/tamsel/api/promotion/diy'

type Props = (data: object, styles?: DiyBlockStyle) => object

const dataOnly: Props = data => ({ data })
const withStyles: Props = (data, styles) => ({ data, styles })

const block = (load: AsyncComponentLoader, props: Props) => ({ component: defineAsyncComponent(load), props })

/** A page fetches only the kinds of blocks that it holds. */
const BLOCKS = {
  SearchBar: block(
    () => import('../s-search-block/s-search-block.vue'),
    data => ({ data, navbar: false }),
  ),
  NoticeBar: block(() => import('../s-notice-block/s-notice-block.vue'), dataOnly),
  MenuSwiper: block(() => import('../s-menu-button/s-menu-button.vue'), dataOnly),
  MenuList: block(() => import('../s-menu-list/s-menu-list.vue'), dataOnly),
  MenuGrid: block(() => import('../s-menu-grid/s-menu-grid.vue'), withStyles),
  Popover: block(() => import('../s-popup-image/s-popup-image.vue'), dataOnly),
  FloatingActionButton: block(() => import('../s-float-menu/s-float-menu.vue'), dataOnly),
  ImageBar: block(() => import('../s-image-block/s-image-block.vue'), withStyles),
  Carousel: block(() => import('../s-image-banner/s-image-banner.vue'), withStyles),
  TitleBar: block(() => import('../s-title-block/s-title-block.vue'), dataOnly),
  MagicCube: block(() => import('../s-image-cube/s-image-cube.vue'), dataOnly),
  VideoPlayer: block(() => import('../s-video-block/s-video-block.vue'), withStyles),
  Divider: block(() => import('../s-line-block/s-line-block.vue'), dataOnly),
  HotZone: block(() => import('../s-hotzone-block/s-hotzone-block.vue'), withStyles),
  ProductCard: block(() => import('../s-goods-card/s-goods-card.vue'), withStyles),
  ProductList: block(() => import('../s-goods-shelves/s-goods-shelves.vue'), dataOnly),
  PromotionCombination: block(() => import('../s-groupon-block/s-groupon-block.vue'), withStyles),
  PromotionSeckill: block(() => import('../s-seckill-block/s-seckill-block.vue'), withStyles),
  PromotionPoint: block(() => import('../s-point-block/s-point-block.vue'), withStyles),
  MpLive: block(() => import('../s-live-block/s-live-block.vue'), dataOnly),
  CouponCard: block(() => import('../s-coupon-block/s-coupon-block.vue'), withStyles),
  PromotionArticle: block(() => import('../s-richtext-block/s-richtext-block.vue'), withStyles),
  UserCard: block(() => import('../s-user-card/s-user-card.vue'), withStyles),
  UserOrder: block(() => import('../s-order-card/s-order-card.vue'), withStyles),
  UserWallet: block(() => import('../s-wallet-card/s-wallet-card.vue'), withStyles),
  UserCoupon: block(() => import('../s-coupon-card/s-coupon-card.vue'), withStyles),
}

export type DiyBlockType = keyof typeof BLOCKS

const isBlockType = (type: string): type is DiyBlockType => Object.hasOwn(BLOCKS, type)

/** Nothing for a type that this version of the app does not know. */
export const blockOfType = (type: string) => (isBlockType(type) ? BLOCKS[type] : undefined)
