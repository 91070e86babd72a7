import type { RechargeProduct } from '@/tamsel/api/recharge'
import seeds from '../../data/recharge.json' with { type: 'json' }
import { defineArea, findById, refuse } from '../core/area'
import { PICTURE_HOST } from '../core/hosts'

export const ORDER_TYPE = { ELECTRICITY: 1, PHONE: 2 } as const

const OFF_SALE = 1

/** The list is read without a token, so everybody has the same rate. */
const RATE_PERCENT = 95

export type Product = RechargeProduct & { denomination: number; name: string }

const products = seeds.products.map(product => ({ ...product, userDiscountRate: RATE_PERCENT / 100 })) as Product[]

export const priceInFen = ({ denomination }: Product) => denomination * RATE_PERCENT

export function productOnSale(id: unknown) {
  const product = findById(products, id)
  return product && product.status !== OFF_SALE ? product : refuse(1020001000, '充值套餐不存在或已下架')
}

export default defineArea({
  operations: {
    'GET /recharge/product/list': ({ query }) => products.filter(({ type }) => type === Number(query.type)),

    'GET /coupon/package/list': ({ query }) =>
      seeds.couponPackages.filter(({ items }) => items.some(item => item.businessType === Number(query.businessType))),
  },

  files: {
    // One sample film stands in for both after-sale tutorials.
    [`GET ${PICTURE_HOST}/app/video/:name`]: () =>
      new Response(null, { status: 307, headers: { location: '../../videos/orchard.mp4' } }),
  },
})
