import type { GoodsCategory } from '@/tamsel/api/product/category'
import type { GoodsSpu } from '@/tamsel/api/product/spu'
import { FALLBACK_PRODUCT_PICTURE } from '@/tamsel/config'
import type { Id } from '@/tamsel/request'

/** What the catalogue pages show when the backend has nothing. */
export const FALLBACK_CATEGORIES: readonly GoodsCategory[] = [
  { id: 15, parentId: 0, name: '童装童鞋' },
  { id: 19, parentId: 15, name: '精选童装' },
  { id: 30, parentId: 0, name: '家用电器' },
  { id: 85, parentId: 30, name: '生活清洁' },
  { id: 38, parentId: 0, name: '电子数码' },
  { id: 84, parentId: 38, name: '手机通讯' },
  { id: 41, parentId: 0, name: '美妆个护' },
  { id: 42, parentId: 41, name: '护肤套装' },
  { id: 47, parentId: 0, name: '母婴用品' },
  { id: 48, parentId: 47, name: '婴儿装' },
  { id: 52, parentId: 47, name: '洗澡用具' },
]

const childIdsOf = (id: number) => FALLBACK_CATEGORIES.filter(({ parentId }) => parentId === id).map(({ id }) => id)

/**
 * Only top categories are keys, so this covers exactly two levels; a third level below them would
 * not be found by its root.
 */
const FALLBACK_CATEGORY_CHILDREN = new Map(childIdsOf(0).map(rootId => [rootId, childIdsOf(rootId)]))

type CardField = 'name' | 'introduction' | 'picUrl' | 'price' | 'marketPrice' | 'stock' | 'salesCount' | 'categoryId'

/** All fallback goods share one id, so lists key them by `displayKey`. */
export type FallbackProduct = Pick<GoodsSpu, 'id' | CardField> & { displayKey: string }

const TISSUE_PACKS = [
  { pack: '3 包体验装', price: 990, marketPrice: 1290, salesCount: 128 },
  { pack: '6 包家庭装', price: 1590, marketPrice: 1990, salesCount: 236 },
  { pack: '12 包实惠装', price: 2990, marketPrice: 3560, salesCount: 326 },
  { pack: '18 包囤货装', price: 3990, marketPrice: 4990, salesCount: 419 },
  { pack: '24 包超值装', price: 4990, marketPrice: 5990, salesCount: 568 },
  { pack: '36 包整箱装', price: 6990, marketPrice: 8990, salesCount: 735 },
]

/**
 * The goods differ only in name, key and figures. All of them lie in category 85, so any category
 * other than 85 and its parent 30 comes out empty.
 */
const FALLBACK_PRODUCTS: readonly FallbackProduct[] = TISSUE_PACKS.map(({ pack, ...figures }, index) => ({
  id: 643,
  displayKey: `tissue-${index + 1}`,
  categoryId: 85,
  name: `云絮四层气垫压花抽纸 ${pack}`,
  introduction: '原生木浆 · 柔韧不易破 · 湿水可用',
  picUrl: FALLBACK_PRODUCT_PICTURE,
  stock: 9999,
  ...figures,
}))

export function fallbackProducts({ categoryId, keyword }: { categoryId?: Id; keyword?: string } = {}) {
  // A missing category becomes NaN and 0 stays 0; both are falsy and switch the category filter
  // off.
  const wantedId = Number(categoryId)
  // '30' becomes [30, 85], which finds the goods filed under the child.
  const categoryIds = [wantedId, ...(FALLBACK_CATEGORY_CHILDREN.get(wantedId) ?? [])]
  // Without a keyword this is the empty text, which every name contains, so nothing is filtered
  // out.
  const words = keyword?.trim().toLowerCase() ?? ''
  // The copies at the end keep a page that writes on its goods from changing the shared list.
  return FALLBACK_PRODUCTS.filter(item => !wantedId || categoryIds.includes(item.categoryId))
    .filter(({ name, introduction }) => `${name} ${introduction}`.toLowerCase().includes(words))
    .map(item => ({ ...item }))
}

/** Only an address that starts with "https://", in lower case, counts as a picture. */
export function pictureOrFallback(address: unknown) {
  // Null and undefined turn into the words "null" and "undefined", which fail the check like any
  // other unusable address.
  const text = String(address)
  return text.startsWith('https://') ? text : FALLBACK_PRODUCT_PICTURE
}

export const withFallbackPicture = <Item extends { picUrl?: string | null }>(item: Item) => ({
  ...item,
  picUrl: pictureOrFallback(item.picUrl),
})
