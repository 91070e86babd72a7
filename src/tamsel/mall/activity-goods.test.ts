import { expect, test } from 'vitest'
import type { GoodsSpu } from '@/tamsel/api/product/spu'
import { soldPercent, withFlashPrices, withGroupPrices, withPointPrices } from './activity-goods'

const goods = { price: 500, stock: 40, skus: [1, 2, 3].map(id => ({ id, price: 900, stock: 10 })) } as GoodsSpu

test('a group buy takes its lowest price, and offers only its own SKUs', () => {
  const products = [
    { skuId: 1, combinationPrice: 800 },
    { skuId: 2, combinationPrice: 700 },
  ]
  expect(withGroupPrices(goods, { products })).toMatchObject({
    price: 700,
    skus: [{ price: 800, stock: 10 }, { price: 700 }, { stock: 0 }],
  })
  expect(withGroupPrices(goods, { products: [] }).price).toBe(500)
})

test('a flash sale also counts the goods’ own price, and sells the smaller stock', () => {
  const products = [
    { skuId: 1, seckillPrice: 600, stock: 3 },
    { skuId: 2, seckillPrice: 650, stock: 99 },
  ]
  expect(withFlashPrices(goods, { products, stock: 12 })).toMatchObject({
    price: 500,
    stock: 12,
    skus: [{ price: 600, stock: 3 }, { stock: 10 }, { stock: 0 }],
  })
})

test('points goods are sold out with their activity', () => {
  const products = [{ skuId: 2, point: 1200, price: 990, stock: 4, count: 1 }]
  expect(withPointPrices(goods, { products, stock: 0 })).toMatchObject({
    stock: 0,
    skus: [{ stock: 0 }, { point: 1200, pointPrice: 990, stock: 4 }, { stock: 0 }],
  })
})

test.each([
  [1, 3, 66],
  [71, 100, 29],
  [0, 60, 100],
  [0, 0, 0],
])('%i left of %i is %i percent sold', (stock, totalStock, percent) => {
  expect(soldPercent({ stock, totalStock })).toBe(percent)
})
