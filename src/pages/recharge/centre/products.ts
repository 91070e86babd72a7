import { type PricedProduct, priced } from '@/biz/recharge/pricing'
import { RECHARGE_ORDER_TYPE, type RechargeProduct } from '@/tamsel/api/recharge'
import { firstPresent, textOf } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'

export const DEFAULT_UNIT = '国家电网'
const OFF_SALE = 1

export interface PackageTile {
  id: Id
  amountText: string
  priceText: string
  discountText: string
}

/** The products of one paying unit. */
export interface UnitGroup {
  typeName: string
  products: PricedProduct[]
}

/** A product named "100元话费" has the amount "100". */
function amountText({ denomination, subName, name, title }: RechargeProduct) {
  const text = textOf(firstPresent(denomination, subName, name, title))
  return /\d+(\.\d+)?/.exec(text)?.[0] ?? text
}

export const tileOf = (product: PricedProduct): PackageTile => ({
  id: product.id,
  amountText: amountText(product),
  priceText: product.price.toFixed(2),
  discountText: product.discountText,
})

export const phoneProducts = (products: RechargeProduct[]) =>
  products.filter(({ type }) => Number(type) === RECHARGE_ORDER_TYPE.PHONE).map(priced)

const isElectricityOnSale = ({ status, denomination, type }: RechargeProduct) =>
  Number(status) !== OFF_SALE &&
  textOf(denomination) !== '' &&
  Number(type ?? RECHARGE_ORDER_TYPE.ELECTRICITY) === RECHARGE_ORDER_TYPE.ELECTRICITY

/** In the order in which the units first appear. */
export function unitGroups(products: RechargeProduct[]): UnitGroup[] {
  const onSale = products.filter(isElectricityOnSale).map(priced)
  const unitOf = ({ carrier }: RechargeProduct) => textOf(carrier) || DEFAULT_UNIT
  return [...new Set(onSale.map(unitOf))].map(typeName => ({
    typeName,
    products: onSale.filter(product => unitOf(product) === typeName),
  }))
}

/** What both kinds of draft say about their product. */
export const productFields = ({ id, denomination, price, discountText }: PricedProduct) => ({
  id,
  cash: denomination,
  noramlPrice: price,
  discountText,
})
