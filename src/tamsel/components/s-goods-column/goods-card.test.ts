import { expect, test } from 'vitest'
import { type CardGoods, type CardSize, cardParts, type GoodsFields, pictureRatio } from './goods-card'

const KETTLE: CardGoods = {
  name: '茶壶',
  introduction: '珐琅',
  price: 1990,
  marketPrice: 2990,
  salesCount: 12,
  stock: 7,
}
const POINTS: CardGoods = { activityType: 4, point: 100, pointTotalStock: 50, pointStock: 20 }
const REWARD = {
  id: 1,
  rules: ['满99减10', '满199减30'].map(description => ({ limit: 0, discountPrice: 0, description })),
}
const on = { show: true }

test.each<[string, CardGoods, object]>([
  [
    'plain goods',
    {},
    { title: '茶壶', subtitle: '珐琅', price: { fen: 1990 }, salesLine: '已售12件 | 库存7件', tags: [] },
  ],
  ['title and subtitle come first', { title: '壶', subtitle: '红' }, { title: '壶', subtitle: '红' }],
  ['a range shows its first price', { price: [990, 2990] }, { price: { fen: 990 } }],
  ['a promotion price', { promotionType: 4, promotionPrice: 1500 }, { price: { fen: 1500 }, tags: ['限时优惠'] }],
  ['a promotion price of 0', { promotionType: 6, promotionPrice: 0 }, { price: { fen: 1990 }, tags: ['会员价'] }],
  ['only the first reward rule', { promotionType: 5, rewardActivity: REWARD }, { tags: ['满99减10'] }],
  ['points alone', { ...POINTS, pointPrice: 0 }, { price: { points: 100, fen: undefined } }],
  ['points and cash', { ...POINTS, pointPrice: 500 }, { price: { points: 100, fen: 500 } }],
  ['points goods count the whole stock', POINTS, { salesLine: '已兑30件 | 库存50件' }],
  ['no market price', { marketPrice: 0 }, { marketPrice: undefined }],
  ['a former price is never ￥0.00', { marketPrice: 0, original_price: 2500 }, { marketPrice: 2500 }],
])('%s', (_name, goods, parts) => {
  expect(cardParts({ ...KETTLE, ...goods }, 'lg')).toMatchObject(parts)
})

test.each<[CardSize, GoodsFields | undefined, object]>([
  ['sm', undefined, { title: '茶壶', subtitle: undefined, marketPrice: undefined, salesLine: undefined }],
  ['xs', { stock: on, name: { show: false } }, { hasTexts: false }],
  ['md', { marketPrice: on }, { price: undefined, marketPrice: 2990, title: undefined, salesLine: '' }],
  ['lg', { marketPrice: on }, { price: undefined, marketPrice: undefined }],
  [
    'sl',
    { title: on, price: on, original_price: on, stock: on },
    { title: '茶壶', marketPrice: 2990, salesLine: '库存7件' },
  ],
])('size %s with the fields %j', (size, fields, parts) => {
  expect(cardParts(KETTLE, size, fields)).toMatchObject(parts)
})

test.each([
  [undefined, 1],
  [{ w: 0, h: 400 }, 1],
  [{ w: 300, h: 0 }, 1],
  [{ w: '300', h: '400' }, 0.75],
])('a picture of %j has the ratio %d', (image_wh, ratio) => {
  expect(pictureRatio({ image_wh })).toBe(ratio)
})
