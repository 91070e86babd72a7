import type { BenefitPriceFields, BenefitProduct, BenefitSku } from '@/tamsel/api/benefit'
import { fenToYuan } from '@/tamsel/helper/money'
import { isComputeOnly, normalizeBenefitPrice } from './price'

type Stocked = Pick<BenefitProduct, 'stock'>

export const BENEFIT_ICON = '/static/home-kingkong/benefit.svg'

export const benefitCentsText = (fen: BenefitPriceFields['price']) => fenToYuan(fen || 0)

const counted = (stock: unknown) => (Number.isSafeInteger(Number(stock)) ? Math.max(0, Number(stock)) : 0)

/** The product's own stock, where it has one, caps every SKU's. */
export function benefitSkuStock(product: Stocked, sku?: Stocked) {
  const own = counted(sku?.stock ?? product.stock)
  return product.stock === undefined || product.stock === null ? own : Math.min(own, counted(product.stock))
}

export const inStockBenefitSkus = (product: BenefitProduct | undefined) =>
  product?.skus?.filter(sku => benefitSkuStock(product, sku) > 0) ?? []

/** What paying in compute alone would cost, where that is offered. */
export const computeAlternative = ({ paymentOptions }: Pick<BenefitSku, 'paymentOptions'>) =>
  paymentOptions?.map(normalizeBenefitPrice).find(isComputeOnly)?.compute

/** "¥9.90 · 支持 150 算力"; empty for a SKU without payment options. */
export function benefitPriceSummary(sku: BenefitSku | undefined) {
  if (!sku?.paymentOptions?.length) return ''
  const compute = computeAlternative(sku)
  return `¥${benefitCentsText(sku.price)}${compute ? ` · 支持 ${compute} 算力` : ''}`
}

/** "¥9.90 / 150算力" */
export const shortPriceSummary = (sku: BenefitSku | undefined) =>
  benefitPriceSummary(sku).replace(' · 支持 ', ' / ').replace(' 算力', '算力')
