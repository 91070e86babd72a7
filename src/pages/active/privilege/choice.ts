// The product that the goods list hands to the confirm page through storage.
import { offerStorage, peekStorage } from '@/kit/storage'
import { fieldsOf } from '@/tamsel/helper/record'
import { firstGiven, textOf } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'
import { isRightsKind, kindOf, type RightsKind, type RightsProduct, UNNAMED_PRODUCT } from './product'
import { CONFIRM_ORDER_KEY } from './storage'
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

export function storeChoice(product: RightsProduct) {
  const { id, type, title, shortName, description, category, raw, price, facePrice, marketPrice, save, stock } = product
  const sale = { stock, saleStatus: 'selling' }
  const sku = { id, title, name: shortName, description, category, raw, price, facePrice, marketPrice, save, ...sale }
  const payload: PrivilegeConfirmPayload = { productId: id, account: '', type, ...sale, sku }
  // When the storage is full, the product chosen before must not be left to stand for this one.
  offerStorage(CONFIRM_ORDER_KEY, undefined)
  offerStorage(CONFIRM_ORDER_KEY, payload)
}

/** What is stored holds over the query. */
export function readChoice(query: ConfirmQuery): Choice {
  const stored: Partial<Choice> = fieldsOf(peekStorage(CONFIRM_ORDER_KEY))
  const sku = { ...DEFAULT_SKU, ...fieldsOf(stored.sku) }
  return {
    productId: stored.productId || query.productId || query.skuId || sku.id || '',
    account: textOf(stored.account || query.account),
    type: [stored.type, query.type, sku.type].find(isRightsKind) ?? kindOf(sku.typeValue),
    stock: toNumberOr(firstGiven(stored.stock, sku.stock)),
    sku,
  }
}
