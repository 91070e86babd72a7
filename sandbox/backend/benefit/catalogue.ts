/*
 * Serves the benefit categories and products from the seed data, and prepares what a checkout
 * needs from them. The checkout looks up its product here, then has the chosen SKU turned into
 * payment options and a purchase. The products are one array for all worlds, so changing one in
 * place would show in each of them.
 */
import type { BenefitProduct, BenefitSku } from '@/tamsel/api/benefit'
import benefits from '../../data/benefits.json' with { type: 'json' }
import { defineArea, findById, pageOf, refuse } from '../core/area'
import type { PaymentOption, Purchase } from './stored-order'

type Product = BenefitProduct & { id: number; categoryId: number; hasNoCodeChannel?: boolean }

const products: Product[] = benefits.products

export const productWithId = (id: unknown) => findById(products, id) ?? refuse(1030000000, '权益商品不存在或已下架')

/** A SKU without options is paid in the one way that its own price says. */
export const paymentOptionsOf = (sku: BenefitSku): PaymentOption[] =>
  (sku.paymentOptions ?? [{ ...sku, id: 1 }]).map(({ id, cashPrice, computeAmount }) => ({
    id: Number(id),
    paymentMode: 'FIXED',
    cashPrice: Number(cashPrice),
    computeAmount: String(computeAmount),
    channelCodes: cashPrice ? ['alipay_app', 'alipay_wap', 'wallet'] : [],
  }))

/**
 * Copies the names and the verification setting, so later steps need not look the product up
 * again. providerEnabled is either true or left undefined.
 */
export const purchaseOf = (product: Product, sku: BenefitSku, formValues: Record<string, string>): Purchase => ({
  productId: product.id,
  productName: product.name,
  skuName: sku.name,
  formValues,
  verificationRequired: product.verification?.enabled,
  providerEnabled: product.hasNoCodeChannel ? undefined : true,
})

export default defineArea({
  operations: {
    'GET /benefit/category/list': () => benefits.categories,

    'GET /benefit/product/page'({ query }) {
      const { keyword = '', categoryId } = query
      // The keyword is case-sensitive and searched in name and subtitle joined together; an empty
      // one matches everything. The category id comes as text and is made a number first.
      const isListed = (product: Product) =>
        (!categoryId || product.categoryId === Number(categoryId)) &&
        `${product.name}${product.subtitle}`.includes(keyword)
      return pageOf(products.filter(isListed), query)
    },

    'GET /benefit/product/get': ({ query }) => productWithId(query.id),
  },
})
