/*
 * Covers the goods detail page from its loading down to its tags, cheapest SKU and navigation bar.
 * The loading tests set an answer or a fault first, open the page through `loaded`, and look at
 * the state once the backend has settled. The pure functions for SKUs and scrolling are called
 * directly with small tables.
 */
import { describe, expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { FALLBACK_PRODUCT_PICTURE } from '@/tamsel/config'
import { cheapestReducedSku, promotionTags } from './promotions'
import { sectionAtBar, tabOpacity } from './sections'
import { useGoodsDetail } from './use-goods-detail'

const backend = useStandIn()

const answer = (path: string, data: unknown) => backend.fail(path, { answer: { code: 0, data } })

async function loaded(id: string) {
  const { result } = inPage(() => useGoodsDetail(id))
  await backend.settled()
  return result
}

describe('loading', () => {
  test('pictures that are not https give way to the fallback', async () => {
    const secure = 'https://img.voltara.example/a.webp'
    // The check is for a literal "https" prefix: plain http, an empty string and upper-case
    // "HTTPS" all get the fallback, each in its own place in the list.
    await answer('/product/spu/get-detail', {
      id: 1,
      picUrl: 'http://a/b.png',
      sliderPicUrls: [secure, '', 'HTTPS://a'],
    })
    expect((await loaded('1')).goods.data).toMatchObject({
      picUrl: FALLBACK_PRODUCT_PICTURE,
      sliderPicUrls: [secure, FALLBACK_PRODUCT_PICTURE, FALLBACK_PRODUCT_PICTURE],
    })
  })

  test.each([
    [0, undefined],
    [1, 9900],
    [2, undefined],
  ])('a settlement answer of %i entries gives the banner price %s', async (length, price) => {
    const entry = { id: 1061, skus: [{ id: '106101', promotionPrice: 9900 }] }
    // Promotions are applied only from an answer of exactly one entry. None or two leave the
    // banner without a SKU, hence no price.
    await answer('/trade/order/settlement-product', Array(length).fill(entry))
    expect((await loaded('1061')).settlementSku.value?.promotionPrice).toBe(price)
  })

  test('the item is shown though all else fails', async () => {
    await backend.signIn()
    for (const path of [
      '/trade/order/settlement-product',
      '/product/favorite/exits',
      '/promotion/coupon-template/list',
    ]) {
      await backend.fail(path)
    }
    const { goods, offers } = await loaded('1001')
    // The failed read gives no answer and the item had no earlier value, so `favorite` ends as
    // false, not undefined.
    expect(goods.data).toMatchObject({ id: 1001, favorite: false })
    expect(promotionTags(offers)).toEqual([])
  })

  test('whoever signs in on the page sees whether the item is among their favourites', async () => {
    const { goods } = await loaded('1008')
    expect(goods.data?.favorite).toBe(false)
    // The page stays open: the change of member reads the favourite again without loading the
    // goods anew.
    await backend.signIn()
    await backend.settled()
    // 1001 is read while signed in and is still false, so signing in alone does not make an item a
    // favourite.
    expect([goods.data?.favorite, (await loaded('1001')).goods.data?.favorite]).toEqual([true, false])
  })

  test('the reward activity gets its times', async () => {
    await answer('/promotion/reward-activity/get', { startTime: 1, endTime: 2 })
    const { offers } = await loaded('1009')
    // The times come from the second answer, while `rules` come from the settlement and must
    // survive the merge.
    expect(offers.rewardActivity).toMatchObject({ startTime: 1, endTime: 2, rules: expect.any(Array) })
  })
})

test.each([
  [[], ['一', '二', '三']],
  [
    [{ usePrice: 30000, discountType: 1, discountPrice: 1250 }, {}],
    ['[劵]满300元减12.5元', '一', '二'],
  ],
  [[{ usePrice: 9900, discountType: 2, discountPercent: 85 }], ['[劵]满99元打8.5折', '一', '二']],
])('the coupons %j and five rules give three tags', async (coupons, tags) => {
  // Spreading the string gives five rules with one character each as their text.
  const rules = [...'一二三四五'].map(description => ({ description }))
  await answer('/promotion/coupon-template/list', coupons)
  await answer('/trade/order/settlement-product', [{ id: 1061, rewardActivity: { id: 1, rules } }])
  // One coupon leaves room for two of the five rules. 1250 fen reads 12.5, and 85 percent reads
  // 8.5折.
  expect(promotionTags((await loaded('1061')).offers)).toEqual(tags)
})

test('a coupon that is refused is not called taken', async () => {
  await backend.signIn()
  const { claimCoupon } = await loaded('1002')
  await backend.fail('/promotion/coupon/take', { answer: { code: 1013005002, msg: '优惠券已被领完', data: null } })
  await claimCoupon(8001)
  expect(backend.toast()).toBe('优惠券已被领完')
})

test('the cheapest reduced SKU is in stock, and the later of two equals', () => {
  const skus = [
    { stock: 1, promotionPrice: 500 },
    { stock: 2, promotionPrice: 500 },
    { stock: 0, promotionPrice: 100 },
    { stock: 1, promotionPrice: 0 },
    { stock: 1, promotionPrice: 900 },
  ]
  // `toBe` compares identity, which tells the two SKUs at 500 apart. The one at 100 is out of
  // stock, and a price of 0 counts as no reduction.
  expect(cheapestReducedSku(skus)).toBe(skus[1])
  expect(cheapestReducedSku(skus.slice(2, 4))).toBeUndefined()
})

describe('the navigation bar', () => {
  test('fades in by hundredths until its own height has passed', () => {
    // 43 is still within the bar's 44 and gives 43 / 100; 45 is past it and jumps to 1. A negative
    // scroll is held at 0.
    expect([-20, 43, 45].map(scrollTop => tabOpacity(scrollTop, 44))).toEqual([0, 0.43, 1])
  })

  test.each([
    [{ goods: 10, detail: 1, comment: 900 }, '商品'],
    [{ goods: -900, detail: 0, comment: 1 }, '详情'],
    [{ goods: -900, detail: -500, comment: 0 }, '评价'],
    [{ goods: -900, detail: -500, comment: undefined }, '详情'],
  ])('with its sections at %j lights %s', (distances, label) => {
    // A section counts from distance 0 on, so 1 is not there yet, and an undefined distance counts
    // as not reached. If none is reached, the first tab is lit.
    expect(sectionAtBar(({ value }) => distances[value]).label).toBe(label)
  })
})
