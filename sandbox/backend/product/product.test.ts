import { describe, expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { COMMENT_FILTER, getCommentPage } from '@/tamsel/api/product/comment'
import { createFavorite, deleteFavorite, getFavoritePage, isFavoriteExists } from '@/tamsel/api/product/favorite'
import { cleanBrowseHistory, deleteBrowseHistory, getBrowseHistoryPage } from '@/tamsel/api/product/history'
import { getSpuDetail, getSpuListByIds, getSpuPage, type SpuPageQuery } from '@/tamsel/api/product/spu'
import { dataOf } from '@/tamsel/request'

const backend = useStandIn()

/**
 * One page large enough to hold the whole result in these tests.
 */
const ALL = { pageNo: 1, pageSize: 200 }
/**
 * Starts with empty lists, so the tests that sign in as this member can compare whole lists.
 */
const MEMBER_WITH_NOTHING = 10003

const goodsFound = async (query: Partial<SpuPageQuery>) => (await dataOf(getSpuPage({ ...ALL, ...query })))?.list ?? []
const idsOf = (goods: { id: number }[] = []) => goods.map(({ id }) => id)

describe('goods', () => {
  // The cases cover a keyword with blanks around it, category 0 as no filter, and ids combined
  // with sorting. In the last one the dearer 1001 comes first, so page 2 with one item per page
  // holds 1048.
  test.each<[Partial<SpuPageQuery>, number[]]>([
    [{ keyword: ' 耳机 ' }, [1001, 1048]],
    [{ keyword: '耳机', categoryId: 0 }, [1001, 1048]],
    [{ keyword: '耳机', categoryId: 38 }, [1001, 1048]],
    [{ keyword: '耳机', categoryIds: '30,41' }, []],
    [{ keyword: '耳机', storeId: 201 }, []],
    [{ ids: '1001,1048,1102', sortField: 'price', sortAsc: true }, [1048, 1001]],
    [{ ids: '1001,1048', sortField: 'price', sortAsc: false, pageNo: 2, pageSize: 1 }, [1048]],
  ])('the page for %j', async (query, ids) => expect(idsOf(await goodsFound(query))).toEqual(ids))

  // Id 7 matches no goods and is left out without an error.
  test.each([[[1048, 7, 1001]], ['1048,7,1001']])('goods by the ids %j come in the order asked', async ids => {
    expect(idsOf(await dataOf(getSpuListByIds(ids)))).toEqual([1048, 1001])
    // An array and a string must both reach the backend as the same comma-separated query.
    expect((await backend.calls('/product/spu/list-by-ids'))[0]?.query).toEqual({ ids: '1048,7,1001' })
  })

  test('the detail names its store and leaves promotions to settlement', async () => {
    const goods = await dataOf(getSpuDetail(1001))
    expect(goods?.store).toMatchObject({ id: 202 })
    // Six SKUs must come without a promotion price.
    expect(goods?.skus.filter(sku => !sku.promotionPrice)).toHaveLength(6)
  })

  test('goods taken off sale are refused without a toast', async () => {
    await backend.control('changeGoods', { id: 1001, status: 0 })
    // The whole answer is compared here, since the refusal's message is what matters.
    expect(await getSpuDetail(1001)).toMatchObject({ msg: '商品已下架', data: null })
    expect(backend.toast()).toBeUndefined()
  })
})

test.each([
  [COMMENT_FILTER.ALL, '234455555'],
  [COMMENT_FILTER.GOOD, '4455555'],
  [COMMENT_FILTER.NEUTRAL, '3'],
  [COMMENT_FILTER.BAD, '2'],
])('comment filter %i lets the stars %s through', async (type, stars) => {
  const page = await dataOf(getCommentPage(1001, 1, 20, type))
  const scores = page?.list.map(comment => comment.scores)
  // Sorting makes the check independent of the page's order, and single digits sort correctly as
  // text.
  expect(scores?.sort().join('')).toBe(stars)
})

test('a favourite is kept once, however often it is added, until it is deleted', async () => {
  await backend.signIn(MEMBER_WITH_NOTHING)
  await createFavorite(1001)
  // The same id as a string must count as the same goods; the list below must then hold exactly
  // one row.
  await createFavorite('1001')
  expect(await dataOf(isFavoriteExists(1001))).toBe(true)
  expect((await dataOf(getFavoritePage(ALL)))?.list).toMatchObject([{ spuId: 1001, price: 47_900 }])

  await deleteFavorite(1001)
  expect(backend.toast()).toBe('取消成功')
  expect(await dataOf(isFavoriteExists(1001))).toBe(false)
})

test('looking at goods leaves one footprint each, the latest first', async () => {
  const footprints = async () => (await dataOf(getBrowseHistoryPage(ALL)))?.list.map(({ spuId }) => spuId)
  await backend.signIn(MEMBER_WITH_NOTHING)
  // 1001 is seen twice: the second look moves it from last place to first, giving 1001, 1048, 643.
  for (const id of [1001, 643, 1048, 1001]) await getSpuDetail(id)
  expect(await footprints()).toEqual([1001, 1048, 643])

  await deleteBrowseHistory([1001, 643])
  expect(await footprints()).toEqual([1048])
  await cleanBrowseHistory()
  expect(await footprints()).toEqual([])
})
