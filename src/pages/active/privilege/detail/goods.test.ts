import { expect, test } from 'vitest'
import { afterPriceTap, type GoodsSort, goodsOf, sortedGoods } from './goods'

test.each([
  [
    { vipPrice: 0, price: 500 },
    { price: 0, facePrice: 500, save: 500 },
  ],
  [{ vipPrice: 'ask', price: 500 }, { price: 0 }],
  [{ vipPrice: 900, facePrice: 500 }, { save: 0 }],
  [{}, { type: 'card', title: '星澜视频', description: '卡密说明', image: 'https://a.example/logo.png' }],
  [{ type: '2' }, { type: 'direct', buttonText: '立即购买', description: '品牌说明' }],
])('the product %j', (fields: object, view) => {
  const instructions = { instructions: '品牌说明', productDescriptionCard: '卡密说明' }
  const brand = { name: '星澜视频', icon: '//a.example/logo.png', instructions, products: [{ id: 1, ...fields }] }
  expect(goodsOf([brand])).toMatchObject([view])
})

test('a row is a product or a brand, and themes count on from its place', () => {
  const records = [
    { id: 1, name: '月卡', price: 0, products: [] },
    { id: 2, name: '品牌', products: [{ id: 21 }, { id: 22 }] },
    { id: 3, name: '空品牌', products: [] },
  ]
  const goods = goodsOf({ records }).map(({ id, theme }) => `${id} ${theme}`)
  expect(goods).toEqual(['1 theme-orange', '21 theme-blue', '22 theme-dark'])
})

test('taps on the price sort rising, falling, rising, and leave the loaded order alone', () => {
  const goods = goodsOf([2, 3, 1].map(price => ({ id: price, name: '月卡', price })))
  const orderBy = (sort: GoodsSort) =>
    sortedGoods(goods, sort)
      .map(({ price }) => price)
      .join('')
  const loaded: GoodsSort = { sortType: 'default', priceOrder: 'desc' }
  const once = afterPriceTap(loaded)
  const twice = afterPriceTap(once)
  expect([once, twice, afterPriceTap(twice), loaded].map(orderBy)).toEqual(['123', '321', '123', '231'])
})
