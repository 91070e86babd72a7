import type { SettlementReward } from '@/tamsel/api/product/spu'
import { PROMOTION_TYPE } from '@/tamsel/mall/codes'
import { pointSalesText, salesText, stockText } from '@/tamsel/mall/goods'
import { PROMOTION_TAGS, rewardActivityRuleTexts } from '@/tamsel/mall/promotion'
import type { Id } from '@/tamsel/request'

export type CardSize = 'xs' | 'sm' | 'md' | 'lg' | 'sl'

/** What a card reads of goods or of an activity. Amounts are fen. */
export interface CardGoods {
  image?: string
  picUrl?: string | null
  /** With it, an "md" picture keeps its own shape instead of being square. */
  image_wh?: { w: number | string; h: number | string }
  title?: string
  name?: string
  subtitle?: string
  introduction?: string
  /** Of a range, the first amount is shown. */
  price?: number | number[]
  promotionPrice?: number | null
  promotionType?: number | null
  rewardActivity?: SettlementReward | null
  promos?: { id: Id; title: string }[]
  marketPrice?: number
  original_price?: number
  salesCount?: number
  sales_show_type?: string
  stock?: number
  stock_show_type?: string
  /** The points type of `PROMOTION_TYPE` marks points goods, which have the fields below. */
  activityType?: number
  point?: number
  pointPrice?: number
  pointTotalStock?: number
  pointStock?: number
}

type FieldName =
  'title' | 'name' | 'subtitle' | 'introduction' | 'price' | 'original_price' | 'marketPrice' | 'salesCount' | 'stock'

/** Which parts of a card show. A part without an entry is hidden. */
export type GoodsFields = Partial<Record<FieldName, { show?: boolean; color?: string }>>

/** The picture in a card's top left corner. */
export interface CardBadge {
  show?: boolean
  src?: string
  imgUrl?: string
}

const SHOWN = { show: true }
/** All but the counts, which the rows of an activity list lack. */
export const OFFER_FIELDS: GoodsFields = { name: SHOWN, introduction: SHOWN, price: SHOWN, marketPrice: SHOWN }
const ALL_FIELDS: GoodsFields = { ...OFFER_FIELDS, salesCount: SHOWN, stock: SHOWN }

const aboveZero = (fen: number | null | undefined) => (fen && fen > 0 ? fen : undefined)
const isPointsGoods = (goods: CardGoods) => goods.activityType === PROMOTION_TYPE.POINT.type

function priceOf(goods: CardGoods): { points?: number; fen?: number } {
  if (isPointsGoods(goods)) return { points: goods.point ?? 0, fen: aboveZero(goods.pointPrice) }
  return { fen: aboveZero(goods.promotionPrice) ?? [goods.price].flat()[0] ?? 0 }
}

function tagsOf({ promotionType, rewardActivity }: CardGoods) {
  const [firstRule] = rewardActivityRuleTexts(rewardActivity)
  return [PROMOTION_TAGS[promotionType ?? 0], firstRule].flatMap(tag => tag ?? [])
}

function salesLineOf(goods: CardGoods, fields: GoodsFields) {
  const { sales_show_type, stock_show_type, pointTotalStock = 0, pointStock = 0 } = goods
  const [sales, stock] = isPointsGoods(goods)
    ? [pointSalesText(sales_show_type, pointTotalStock - pointStock), stockText(stock_show_type, pointTotalStock)]
    : [salesText(sales_show_type, goods.salesCount), stockText(stock_show_type, goods.stock)]
  return [fields.salesCount?.show && sales, fields.stock?.show && stock].filter(Boolean).join(' | ')
}

/** The parts that a card of this size draws; the others are undefined. */
export function cardParts(goods: CardGoods, size: CardSize, fields = ALL_FIELDS) {
  const shows = (...names: FieldName[]) => names.some(name => fields[name]?.show)
  const isDetailed = size !== 'xs' && size !== 'sm'
  const showsMarketPrice = isDetailed && shows('original_price', 'marketPrice') && (size === 'md' || shows('price'))
  return {
    isDetailed,
    hasTexts: isDetailed || shows('title', 'name', 'price'),
    title: shows('title', 'name') ? goods.title || goods.name : undefined,
    subtitle: isDetailed && shows('subtitle', 'introduction') ? goods.subtitle || goods.introduction : undefined,
    tags: tagsOf(goods),
    price: shows('price') ? priceOf(goods) : undefined,
    marketPrice: showsMarketPrice ? (aboveZero(goods.marketPrice) ?? aboveZero(goods.original_price)) : undefined,
    salesLine: isDetailed ? salesLineOf(goods, fields) : undefined,
  }
}

/** Width over height of an "md" card's picture: square unless the record knows better. */
export function pictureRatio({ image_wh }: CardGoods) {
  const ratio = Number(image_wh?.w) / Number(image_wh?.h)
  return ratio > 0 && Number.isFinite(ratio) ? ratio : 1
}
