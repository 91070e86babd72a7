import type { GoodsSku } from '@/tamsel/api/product/spu'
import { type SkuProperty, skusToProperties } from '@/tamsel/mall/goods'

type Sku = Pick<GoodsSku, 'id' | 'properties' | 'stock'>

/** Where a shopper stands in a SKU picker. */
export interface SkuSelection {
  properties: SkuProperty[]
  /** The chosen value's id by property id. */
  currentPropertyArray: ReadonlyMap<number, number>
  /** Absent while the choice is incomplete, or nothing in stock matches it. */
  skuId?: number
  count: number
}

const valueIds = (sku: Sku) => (sku.properties ?? []).map(({ valueId }) => valueId)

const inStockWith = (skus: readonly Sku[], wanted: readonly number[]) =>
  skus.filter(sku => sku.stock > 0 && wanted.every(id => valueIds(sku).includes(id)))

/** Disables the values that none of the candidates has. */
function narrowed(property: SkuProperty, candidates: readonly Sku[]): SkuProperty {
  const allowed = new Set(candidates.flatMap(valueIds))
  return { ...property, values: property.values.map(value => ({ ...value, disabled: !allowed.has(value.id) })) }
}

export function openSelection(skus: readonly Sku[]): SkuSelection {
  const properties = skusToProperties(skus).map(property => narrowed(property, inStockWith(skus, [])))
  return { properties, currentPropertyArray: new Map(), count: 1 }
}

/**
 * A tap on a value chooses it, or clears it when it was chosen. Choosing narrows the other properties by this value
 * alone; clearing narrows all of them by what is still chosen. The count passes from SKU to SKU, whatever the stock.
 */
export function toggleValue(
  skus: readonly Sku[],
  from: SkuSelection,
  propertyId: number,
  valueId: number,
): SkuSelection {
  const chosen = new Map(from.currentPropertyArray)
  const isClearing = chosen.get(propertyId) === valueId
  if (isClearing) chosen.delete(propertyId)
  else chosen.set(propertyId, valueId)

  const matching = inStockWith(skus, [...chosen.values()])
  const candidates = isClearing ? matching : inStockWith(skus, [valueId])
  const sku = chosen.size === from.properties.length ? matching[0] : undefined
  return {
    properties: from.properties.map(property =>
      isClearing || property.id !== propertyId ? narrowed(property, candidates) : property,
    ),
    currentPropertyArray: chosen,
    skuId: sku?.id,
    count: sku ? from.count : 1,
  }
}

/** Takes each property's first value, unless an earlier one has ruled it out. */
export function preselectDefaultSku(skus: readonly Sku[], from: SkuSelection) {
  return from.properties.reduce((selection, { id }, index) => {
    const first = selection.properties[index]?.values[0]
    return first && !first.disabled ? toggleValue(skus, selection, id, first.id) : selection
  }, from)
}
