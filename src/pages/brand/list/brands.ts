import { normalizeStore } from '@/biz/storefront/store'
import type { StoreRecord } from '@/tamsel/api/product/store'
import { sameId } from '@/tamsel/helper/id'
import { decimalOf } from '@/tamsel/helper/number'

export interface BrandListItem {
  storeId: number
  name: string
  logoUrl: string
  tags: string[]
  /** With one decimal: "4.0". */
  rating?: string
  salesCount?: number
}

function brandOf(record: StoreRecord): BrandListItem {
  const { logo, serviceTags } = normalizeStore(record)
  const [rating, sales] = [decimalOf(record.rating), decimalOf(record.salesCount)]
  return {
    storeId: record.id,
    name: record.name,
    logoUrl: logo,
    tags: serviceTags,
    rating: rating?.gt(0) && rating.lte(5) ? rating.toFixed(1) : undefined,
    salesCount: sales?.gte(0) ? sales.toNumber() : undefined,
  }
}

export function normalizeBrandList(records: StoreRecord[] | null | undefined) {
  const named = (records ?? []).filter(record => record?.id && record.name)
  return named.filter(record => record === named.find(({ id }) => sameId(id, record.id))).map(brandOf)
}
