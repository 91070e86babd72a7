/*
 * Covers the storefront helpers: stores, badges, the fallback catalogue, category filtering and
 * the game capsule. Most cases are tables of input and expected output, and they dwell on the
 * borders, such as null fields, ids given as text and values just out of range. The helpers are
 * called directly, with no backend and no shared setup.
 */
import { describe, expect, test } from 'vitest'
import { FALLBACK_PRODUCT_PICTURE } from '@/tamsel/config'
import { filterProductsByCategory } from './category-filter'
import { computeComboBadgeRate } from './compute-badge'
import { fallbackProducts, withFallbackPicture } from './fallback-catalogue'
import { withGameCapsule } from './game-capsule'
import { attachProductStore, normalizeStore, normalizeStorefront } from './store'

describe('stores', () => {
  // Nothing, a text and a number all count as no store.
  test.each([null, undefined, '云感', 7])('%j is the default store', source => {
    expect(normalizeStore(source)).toMatchObject({ id: null, name: '', logo: '', official: false, serviceTags: [] })
  })

  test('a store keeps its own fields, null included, but gets a usable logo and at most four tags', () => {
    // The frozen source would make a write to its own fields throw, so this also shows that
    // normalizing leaves those fields alone.
    const source = Object.freeze({ name: null, logo: null, rating: 4.9, serviceTags: [...'abcdefg'] })
    expect(normalizeStore(source)).toMatchObject({ name: null, logo: '', rating: 4.9, serviceTags: [...'abcd'] })
    // A text has a length and can be sliced too, but it must not pass for a list of tags.
    expect(normalizeStore({ serviceTags: 'abcdefg' }).serviceTags).toEqual([])
  })

  // The nested store beats the flat fields. With a name alone the id is undefined rather than
  // null, because the flat field overrides the default, while a supplier alone leads to the
  // default store.
  test.each([
    [{ store: { id: 1, name: '甲' }, storeId: 2, storeName: '乙' }, 1, '甲'],
    [{ storeName: '乙' }, undefined, '乙'],
    [{ supplierId: 9 }, null, ''],
    [undefined, null, ''],
  ])('the goods %j belong to the store %s', (item, id, name) => {
    const { store } = attachProductStore(item)
    expect([store.id, store.name]).toEqual([id, name])
  })

  test('a storefront keeps the first twelve blocks that can be drawn', () => {
    const goodsBlocks = Array.from({ length: 15 }, (_, index) => ({ type: 'goods', title: `${index}` }))
    // The video block comes first and is dropped before counting, so the goods titled 0 to 11
    // remain and not just 0 to 10.
    const { decoration } = normalizeStorefront({ decoration: { blocks: [{ type: 'video' }, ...goodsBlocks] } })
    expect(decoration.blocks).toEqual(goodsBlocks.slice(0, 12))
  })

  test('empty decoration fields win over the defaults, while hero and blocks are always there', () => {
    expect(normalizeStorefront().decoration.themeColor).toBe('#386BFF')
    const decoration = { themeColor: '', announcement: null, hero: null, blocks: null }
    // An empty colour and a null announcement are kept as given; only hero and blocks are
    // replaced.
    expect(normalizeStorefront({ decoration }).decoration).toEqual({ ...decoration, hero: {}, blocks: [] })
  })
})

// The rate must lie above 0 and at most at 100. 'much' becomes NaN, which fails both comparisons,
// and mode 1 gets no badge even at a good rate.
test.each([
  ['2', '30', '30'],
  [2, 12.5, '12.5'],
  [2, 100, '100'],
  [2, 0, null],
  [2, 101, null],
  [2, 'much', null],
  [1, 30, null],
])('compute mode %j at rate %j gives the badge %j', (computeComboMode, computeComboRate, badge) => {
  expect(computeComboBadgeRate({ computeComboMode, computeComboRate })).toBe(badge)
})

describe('the fallback catalogue', () => {
  // The check is case-sensitive, so an address in capitals gets the fallback picture as well.
  test.each([
    ['https://a.example/1.png', 'https://a.example/1.png'],
    ['HTTPS://a.example/1.png', FALLBACK_PRODUCT_PICTURE],
    ['http://a.example/1.png', FALLBACK_PRODUCT_PICTURE],
    [undefined, FALLBACK_PRODUCT_PICTURE],
  ])('the picture %s is shown as %s', (picUrl, shown) => expect(withFallbackPicture({ picUrl }).picUrl).toBe(shown))

  // Each digit stands for one pack, by the number in its `displayKey`. Category '30' finds all six
  // through its child 85, 15 has no goods, and ' 12 包 ' matches the third pack after trimming.
  test.each([
    [undefined, '123456'],
    [{ categoryId: '30' }, '123456'],
    [{ categoryId: 85, keyword: '木浆' }, '123456'],
    [{ categoryId: 15 }, ''],
    [{ keyword: ' 12 包 ' }, '3'],
  ])('%j finds the packs "%s"', (filter, packs) => {
    expect(fallbackProducts(filter).map(item => item.displayKey)).toEqual([...packs].map(pack => `tissue-${pack}`))
  })

  test('what a page writes on its fallback goods does not reach the next page', () => {
    // The write lands on copies, so the second call still has the price from the table.
    for (const item of fallbackProducts()) item.price = 1
    expect(fallbackProducts()[0]?.price).toBe(990)
  })
})

// 0 takes the whole tree, and '2' takes its child 3 along. There are goods in category 9, but the
// tree does not know it, so nothing is returned.
test.each([
  [0, [1, '2', 3, 4]],
  ['2', ['2', 3]],
  [9, []],
])('category %j of a tree holds the goods of %j', (categoryId, expected) => {
  const tree = { id: 1, children: [{ id: 2, children: [{ id: 3 }] }, { id: 4 }] }
  const goods = [1, '2', 3, 4, 9].map(id => ({ categoryId: id }))
  // The ids come back in the form the goods had, text or number, as they are converted for
  // comparison only.
  expect(filterProductsByCategory(goods, tree, categoryId).map(item => item.categoryId)).toEqual(expected)
  // Without a tree there is nothing to belong to, even for category 0.
  expect(filterProductsByCategory(goods, undefined, categoryId)).toEqual([])
})

// A web address is encoded whole into the `url` of the web view page, so its own question mark
// does not mix with the page's query. A target that already names `navCapsule` keeps its value,
// whatever it is.
test.each([
  ['/pages/game', '/pages/game?navCapsule=game'],
  ['/pages/game?id=1', '/pages/game?id=1&navCapsule=game'],
  ['HTTPS://g.example/?a=1', '/pages/public/webview?url=HTTPS%3A%2F%2Fg.example%2F%3Fa%3D1&navCapsule=game'],
  ['/pages/game?navCapsule=none', '/pages/game?navCapsule=none'],
  ['', ''],
])('the game capsule on "%s"', (target, expected) => expect(withGameCapsule(target)).toBe(expected))
