/*
 * Brings the store data of goods and of the store page into one shape that can be drawn without
 * further checks. Goods carry their store either as an object or as flat fields, and both ways end
 * in the same normalizing step. Defaults are laid under the source, so only absent fields are
 * filled, and the few fields that must be usable are repaired afterwards. The sources themselves
 * are not written to.
 */
import type { GoodsStoreFields } from '@/tamsel/api/product/spu'
import type { StoreDecoration, StorefrontAnswer, StorefrontBlock, StoreRecord } from '@/tamsel/api/product/store'

/** The store shown with goods. Logo and tags are always usable; a field that the source has as null stays so. */
export interface StoreSummary extends Pick<StoreRecord, 'rating' | 'salesCount'> {
  id?: number | null
  supplierId?: number | null
  name?: string | null
  logo: string
  description: string | null
  official?: boolean | null
  selfOperated: boolean | null
  serviceTags: string[]
}

export interface Storefront {
  store: StoreSummary
  decoration: StoreDecoration & { hero: NonNullable<StoreDecoration['hero']>; blocks: StorefrontBlock[] }
}

/**
 * Blocks of other types are dropped from a storefront.
 */
export const STOREFRONT_BLOCK_TYPES: readonly string[] = ['goods', 'banner']

const MAX_SERVICE_TAGS = 4
const MAX_BLOCKS = 12

const DEFAULT_STORE: StoreSummary = {
  id: null,
  supplierId: null,
  name: '',
  logo: '',
  description: '',
  official: false,
  selfOperated: false,
  serviceTags: [],
}

export function normalizeStore(source?: unknown): StoreSummary {
  // Text and numbers count as no store, since spreading a text would add its letters as fields.
  // Null passes the type check but spreads to nothing.
  const store = { ...DEFAULT_STORE, ...(typeof source === 'object' ? source : null) }
  // Tags that are no array are discarded, because a text also has `slice` and would come through
  // as a text.
  const serviceTags = Array.isArray(store.serviceTags) ? store.serviceTags.slice(0, MAX_SERVICE_TAGS) : []
  return { ...store, logo: store.logo || '', serviceTags }
}

function flatStore({ storeId, supplierId, storeName, storeLogo, storeOfficial }: GoodsStoreFields) {
  // A supplier alone does not make a store; the goods then get the default one.
  if (!storeId && !storeName) return null
  return { id: storeId, supplierId, name: storeName, logo: storeLogo, official: storeOfficial }
}

export function attachProductStore<Item extends GoodsStoreFields>(
  item: Item,
): Omit<Item, 'store'> & { store: StoreSummary }
export function attachProductStore(item?: GoodsStoreFields | null): { store: StoreSummary }
export function attachProductStore(item?: GoodsStoreFields | null) {
  // A nested store wins over the flat fields, and the two are not merged.
  return { ...item, store: normalizeStore(item && (item.store || flatStore(item))) }
}

/** Without an answer: the empty storefront that the store page shows before its load. */
export function normalizeStorefront(answer?: StorefrontAnswer | null): Storefront {
  const decoration = answer?.decoration
  // A missing or malformed list becomes empty. Filtering comes before the cut to twelve, so blocks
  // that cannot be drawn take no places.
  const blocks = Array.isArray(decoration?.blocks) ? decoration.blocks : []
  return {
    store: normalizeStore(answer?.store),
    decoration: {
      themeColor: '#386BFF',
      announcement: '',
      ...decoration,
      hero: { ...decoration?.hero },
      blocks: blocks.filter(block => STOREFRONT_BLOCK_TYPES.includes(block?.type)).slice(0, MAX_BLOCKS),
    },
  }
}
