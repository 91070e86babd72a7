import type { GoodsSpu } from '@/tamsel/api/product/spu'
import type { StorefrontBlock } from '@/tamsel/api/product/store'

const NEW_GOODS = 4
const FALLBACK_THEME = '#315bd8'

export interface Channel {
  value: 'home' | 'all' | 'hot' | 'new'
  name: string
}

export const CHANNELS: [Channel, ...Channel[]] = [
  { value: 'home', name: '首页' },
  { value: 'all', name: '全部商品' },
  { value: 'hot', name: '热销' },
  { value: 'new', name: '上新' },
]

export interface StoreStock {
  storeId: number
  blocks: StorefrontBlock[]
  goods: GoodsSpu[]
  /** What the blocks name, which may be another store's. */
  decorationGoods: GoodsSpu[]
}

export type Shelf =
  { type: 'banner'; image?: string } | { type: 'goods'; title: string; goods: GoodsSpu[]; missing: number }

/** The colour goes into a style, so nothing but "#" and six digits passes. */
export const themeColorOf = (color: string | null) => (color && /^#[\da-f]{6}$/i.test(color) ? color : FALLBACK_THEME)

const idsOf = ({ spuIds }: StorefrontBlock) => (Array.isArray(spuIds) ? spuIds.map(Number) : [])

export function decorationGoodsIds(blocks: StorefrontBlock[]) {
  const ids = blocks.filter(({ type }) => type === 'goods').flatMap(idsOf)
  return [...new Set(ids.filter(id => Number.isSafeInteger(id) && id > 0))]
}

function channelGoods({ value }: Channel, goods: GoodsSpu[]) {
  if (value === 'hot') return [...goods].sort((one, other) => (other.salesCount ?? 0) - (one.salesCount ?? 0))
  return value === 'new' ? goods.slice(0, NEW_GOODS) : goods
}

function decoratedShelves({ name }: Channel, { storeId, blocks, goods, decorationGoods }: StoreStock) {
  const own = [...goods, ...decorationGoods].filter(
    item => Number(item.storeId ?? item.store?.id ?? item.brandId) === storeId,
  )
  // A map keeps an id's first place and its last record.
  const candidates = new Map(own.map(item => [Number(item.id), item]))

  return blocks.map((block): Shelf => {
    if (block.type === 'banner') return { type: 'banner', image: block.image }
    const ids = idsOf(block).length > 0 ? idsOf(block) : [...candidates.keys()]
    const found = ids.flatMap(id => candidates.get(id) ?? [])
    return { type: 'goods', title: block.title || name, goods: found, missing: ids.length - found.length }
  })
}

/** The decoration is for the home channel. Without it there is one shelf, whose first goods are featured. */
export function channelView(channel: Channel, stock: StoreStock): { featured?: GoodsSpu; shelves: Shelf[] } {
  if (channel.value === 'home' && stock.blocks.length > 0) return { shelves: decoratedShelves(channel, stock) }
  const goods = channelGoods(channel, stock.goods)
  return { featured: goods[0], shelves: [{ type: 'goods', title: channel.name, goods, missing: 0 }] }
}
