// The product that the goods list hands to the confirm page.
import { firstPresent, textOf } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'
import { isRightsKind, kindOf, type RightsKind, type RightsProduct, UNNAMED_PRODUCT } from './product'
import { toNumberOr } from './values'

export type Sku = Partial<RightsProduct> & {
  name?: string
  productTitle?: string
  picUrl?: string
  thirdCardWarrantyHour?: number
  saleStatus?: string
}

export interface Choice {
  productId: Id
  account: string
  type: RightsKind
  stock: number
  sku: Sku
}

type PrivilegeConfirmPayload = Choice & { saleStatus: string }

export type ConfirmQuery = Partial<Record<'productId' | 'skuId' | 'type' | 'account', string>>

/** Of a product that a link names nothing else is known. */
const DEFAULT_SKU: Sku = { title: UNNAMED_PRODUCT, name: UNNAMED_PRODUCT }

export function choiceOf(product: RightsProduct): PrivilegeConfirmPayload {
  const { id, type, title, shortName, description, category, raw, price, facePrice, marketPrice, save, stock } = product
  const sale = { stock, saleStatus: 'selling' }
  const sku = { id, title, name: shortName, description, category, raw, price, facePrice, marketPrice, save, ...sale }
  return { productId: id, account: '', type, ...sale, sku }
}

/** What was handed over holds over the query. */
export function readChoice(query: ConfirmQuery, handed: Partial<Choice> = {}): Choice {
  const sku = { ...DEFAULT_SKU, ...handed.sku }
  return {
    productId: handed.productId || query.productId || query.skuId || sku.id || '',
    account: textOf(handed.account || query.account),
    type: [handed.type, query.type, sku.type].find(isRightsKind) ?? kindOf(sku.typeValue),
    stock: toNumberOr(firstPresent(handed.stock, sku.stock)),
    sku,
  }
}
