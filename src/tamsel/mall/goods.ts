import type { GoodsSku } from '@/tamsel/api/product/spu'
import type { Slide } from '@/tamsel/ui/su-swiper/slide'

export interface SkuProperty {
  id: number
  name: string
  values: { id: number; name: string; disabled: boolean }[]
}

/** What a SKU picker offers: every property with its values, both in the order in which the SKUs first name them. */
export function skusToProperties(skus: readonly Pick<GoodsSku, 'properties'>[]): SkuProperty[] {
  const properties = new Map<number, SkuProperty>()
  for (const { propertyId, propertyName, valueId, valueName } of skus.flatMap(sku => sku.properties ?? [])) {
    const property = properties.get(propertyId) ?? { id: propertyId, name: propertyName, values: [] }
    properties.set(propertyId, property)
    if (property.values.every(({ id }) => id !== valueId)) {
      property.values.push({ id: valueId, name: valueName, disabled: false })
    }
  }
  return [...properties.values()]
}

export const toGoodsSwiperList = (picUrls: readonly string[] | null | undefined): Slide[] =>
  (picUrls ?? []).map(src => ({ src }))

const TEN_THOUSAND = 10_000

/** Never more than the truth: 1268 → "1000+", 38200 → "3万+". */
function roughCount(count: number) {
  if (count >= TEN_THOUSAND) return `${Math.floor(count / TEN_THOUSAND)}万+`
  const step = 10 ** (String(count).length - 1)
  return `${count - (count % step)}+`
}

/** The show type "exact" counts pieces; any other rounds down from 100 on. What is no number reads "--". */
const countText = (label: string) => (showType: string | undefined, count: number | null | undefined) => {
  const pieces = Math.max(count ?? 0, 0)
  if (Number.isNaN(pieces)) return `${label}--件`
  return showType === 'exact' || pieces < 100 ? `${label}${pieces}件` : `${label}${roughCount(pieces)}`
}

export const salesText = countText('已售')
export const pointSalesText = countText('已兑')
export const stockText = countText('库存')
