import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import type { GoodsSpu } from '@/tamsel/api/product/spu'
import { type Channel, channelView, themeColorOf } from './shelves'
import { useStorefront } from './use-storefront'

const backend = useStandIn()

const item = (id: number, fields: Partial<GoodsSpu> = {}) => ({ id, storeId: 9, ...fields }) as GoodsSpu
const channel = (value: Channel['value']) => ({ value, name: value })
const ids = (...list: number[]) => list.map(id => ({ id }))

const stock = {
  storeId: 9,
  goods: [item(1), item(2, { salesCount: 5 }), item(3), item(4, { salesCount: 8 }), item(5)],
  decorationGoods: [item(7, { storeId: 8 }), item(6, { storeId: undefined, brandId: 9 }), item(1, { name: 'newer' })],
  blocks: [
    { type: 'goods', title: '精选', spuIds: ['5', 7, 1] },
    { type: 'banner', image: 'a.png' },
    { type: 'goods' },
  ],
}

test('shelves show only the store’s own goods, and count the others as missing', () => {
  expect(channelView(channel('home'), stock)).toEqual({
    shelves: [
      { type: 'goods', title: '精选', goods: [item(5), item(1, { name: 'newer' })], missing: 1 },
      { type: 'banner', image: 'a.png' },
      {
        type: 'goods',
        title: 'home',
        goods: [1, 2, 3, 4, 5, 6].map(id => expect.objectContaining({ id })),
        missing: 0,
      },
    ],
  })
})

test.each([
  ['all', [1, 2, 3, 4, 5]],
  ['hot', [4, 2, 1, 3, 5]],
  ['new', [1, 2, 3, 4]],
] as const)('the channel "%s" features its first goods', (value, order) => {
  expect(channelView(channel(value), stock)).toMatchObject({
    featured: { id: order[0] },
    shelves: [{ goods: ids(...order) }],
  })
})

test.each([
  [214, '#386BFF'],
  [207, '#315bd8'],
  [205, '#4E9FC4'],
])('store %i has its own goods, and is drawn in %s', async (storeId, color) => {
  const { front, stock } = inPage(() => useStorefront(storeId)).result
  await backend.settled()
  expect([...new Set(stock.data?.goods.map(goods => goods.storeId))]).toEqual([storeId])
  expect(themeColorOf(front.value.decoration.themeColor)).toBe(color)
})

test('many decoration goods are looked up a hundred at a time', async () => {
  const spuIds = [0, 'x', 1, ...Array.from({ length: 250 }, (_, index) => index + 1)]
  const data = { store: { id: 201 }, decoration: { blocks: [{ type: 'goods', spuIds }] } }
  await backend.fail('/product/store/get', { answer: { code: 0, msg: '', data } })
  inPage(() => useStorefront(201))
  await backend.settled()
  const calls = await backend.calls('/product/spu/list-by-ids')
  expect(calls.map(({ query }) => query.ids?.split(',').length)).toEqual([100, 100, 50])
})
