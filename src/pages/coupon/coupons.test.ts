import { beforeEach, expect, test } from 'vitest'
import { inPage, loadPages } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { getCouponTemplate } from '@/tamsel/api/promotion/coupon'
import { readCoupons } from './list/read-coupons'
import { MALL_COUPON_STATUS, tabOfType } from './list/tabs'
import { spentText } from './status'
import { useTakeCoupon } from './use-take-coupon'

const TAKE = '/promotion/coupon/take'

const backend = useStandIn()
const openPage = await loadPages(backend, '/pages/coupon/detail')
beforeEach(() => backend.signIn())

test.each([
  ['geted', undefined],
  ['used', '已使用'],
  ['expired', '已过期'],
])('a coupon under the tab "%s" reads %s', async (type, text) => {
  // `tabOfType` gives an index, so "used" becomes 2 and the status of that tab narrows the read.
  const { list } = await readCoupons({ pageNo: 1, pageSize: 1 }, MALL_COUPON_STATUS[tabOfType(type)]?.status)
  expect(list?.map(({ held }) => held && spentText(held.status))).toEqual([text])
})

test.each([
  ['on offer', undefined],
  ['that a member holds', 1],
])('the next page of the coupons %s brings others', async (_, status) => {
  const pages = await Promise.all([1, 2].map(pageNo => readCoupons({ pageNo, pageSize: 1 }, status)))
  // Two pages of one row each: a repeated row would leave one id in the set.
  expect(new Set(pages.flatMap(({ list }) => list?.map(({ id }) => id))).size).toBe(2)
})

test('a coupon that is refused is not called taken, and can be asked for again', async () => {
  const take = inPage(() =>
    useTakeCoupon(
      () => {},
      () => {},
    ),
  ).result
  await backend.fail(TAKE, { answer: { code: 1013005002, msg: '优惠券已被领完', data: null } })
  await take(8005)
  expect(backend.toast()).toBe('优惠券已被领完')
  // This reaches the backend only because the refusal removed 8005 from the hook's map; an id
  // still held there returns without asking.
  await take(8005)
  expect(backend.toast()).toBe('领取成功')
})

test('a coupon on offer can be taken, whatever the state of its template', async () => {
  const data = { ...(await granted(getCouponTemplate(8005))), status: 0 }
  await backend.fail('/promotion/coupon-template/get', { answer: { code: 0, data } })
  const page = await openPage('/pages/coupon/detail?id=8005')
  expect(page.text()).toContain('立即领取')
})

test.each([
  [703, true],
  [705, false],
  [707, false],
])('the coupon %i offers its use: %s', async (id, isOffered) => {
  const page = await openPage(`/pages/coupon/detail?couponId=${id}`)
  expect(/去.+使用/.test(page.text())).toBe(isOffered)
})
