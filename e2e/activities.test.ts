// Group buys, flash sales, the points mall and full reductions.
import type { Locator } from '@playwright/test'
import { clockOn } from '../sandbox/backend/core/clock'
import { expectAccessible } from './support/accessible'
import { button, card, payFromWallet, pickFirstSku, skuPicker, tab } from './support/mall'
import { expect, test } from './support/test'

const CAT_LITTER_GROUPS = '/pages/goods/groupon?id=3006'
const SECOND_BUYER = 10005
const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS

async function buyInGroup(app: { top: Locator; dialog: Locator }, action: RegExp) {
  await button(skuPicker(app.top), action).click()
  await button(app.top, '提交订单').click()
  await payFromWallet(app)
  await button(app.top, '我的拼团').click()
}

const draftOf = (url: string) => JSON.parse(new URL(url).searchParams.get('data') ?? '')

test('a group is opened, joined by a second buyer and then full', async ({ app, page }) => {
  await app.signIn()
  await app.open('/pages/goods/index?id=1017')
  await button(app.top, /GO/).click()
  await expect(page).toHaveURL(CAT_LITTER_GROUPS)
  await expect(button(app.top, '分享')).toBeVisible()
  await expectAccessible(page)
  await button(app.top, /立即开团/).click()
  await buyInGroup(app, /立即开团/)
  await button(card(app.top, '豆腐猫砂'), '邀请拼团').click()
  await expect(app.top).toContainText('还差1人拼团成功')
  await expect(button(app.top, '邀请好友来拼团')).toBeEnabled()
  await expectAccessible(page)
  const groupAddress = page.url()

  await app.signIn(SECOND_BUYER)
  await app.open(CAT_LITTER_GROUPS)
  await button(app.top, /林知夏/).click()
  await button(app.top, '立即参团').click()
  await buyInGroup(app, /参与拼团/)
  await button(card(app.top, '豆腐猫砂'), '拼团详情').click()
  await expect(app.top).toContainText('恭喜您~拼团成功')

  await app.signIn()
  await app.open(groupAddress)
  await expect(app.top).toContainText('恭喜您~拼团成功')

  await page.evaluate(() => localStorage.clear())
  await app.open(groupAddress)
  await expect(app.top).toContainText('抱歉~该团已满员')
  await expect(button(app.top, '我要开团')).toBeEnabled()
})

test('a group that is left for a day is refunded', async ({ app, backend }) => {
  const before = await backend.control('assets')
  await app.signIn()
  await app.open(CAT_LITTER_GROUPS)
  await button(app.top, /立即开团/).click()
  await buyInGroup(app, /立即开团/)
  await expect(card(app.top, '豆腐猫砂')).toContainText('进行中')

  await backend.stepTime(DAY_MS)
  await tab(app.top, '拼团失败').click()
  await button(card(app.top, '豆腐猫砂'), '拼团详情').click()
  await expect(app.top).toContainText('拼团超时,已自动退款')
  expect(await backend.control('assets')).toEqual(before)
})

test('who thinks better of joining opens a group of their own', async ({ app, page }) => {
  await app.signIn(SECOND_BUYER)
  await app.open('/pages/activity/groupon/list')
  await card(app.top, '长绒棉毛巾').click()
  await button(app.top, '去参团').first().click()
  await button(skuPicker(app.top), /参与拼团/).click()
  await expect(button(app.top, '提交订单')).toBeVisible()
  expect(draftOf(page.url())).toMatchObject({ combinationActivityId: 3001, combinationHeadId: 31001 })

  await page.goBack()
  await button(app.top, /立即开团/).click()
  await button(skuPicker(app.top), /立即开团/).click()
  await expect(button(app.top, '提交订单')).toBeVisible()
  expect(draftOf(page.url())).toMatchObject({ combinationHeadId: null })
})

test('a group shows without its goods, and can be joined once they have come', async ({ app, backend }) => {
  await backend.fail('/product/spu/get-detail', { status: 500 })
  await app.open('/pages/activity/groupon/detail?id=31003')
  await expect(app.top).toContainText('还差1人拼团成功')
  await expect(button(app.top, '重新加载')).toBeVisible()
  await expect(button(app.top, '立即参团')).toBeDisabled()
  await button(app.top, '重新加载').click()
  await button(app.top, '立即参团').click()
  await expect(skuPicker(app.top)).toContainText('3人团')
})

test('a flash sale holds the count to its limit and takes no coupon', async ({ app, page }) => {
  await page.clock.setSystemTime(clockOn(Date.now(), '13:00'))
  await app.signIn()
  await app.open('/pages/activity/seckill/list')
  await expect(tab(app.top, /12:00/)).toHaveAttribute('aria-selected', 'true')
  await expect(card(app.top, '抱抱熊')).toContainText('66%')
  await expectAccessible(page)
  await tab(app.top, /16:00/).click()
  await expect(card(app.top, '抽纸')).toContainText('未开始')
  await tab(app.top, /12:00/).click()
  await button(card(app.top, '抽纸'), '马上抢').click()

  await button(app.top, /立即秒杀/).click()
  await pickFirstSku(app.top)
  await button(skuPicker(app.top), /增加/).click()
  await expect(button(skuPicker(app.top), /增加/)).toBeDisabled()
  await button(skuPicker(app.top), '确认').click()
  await expect(app.top).toContainText(/x 2.*合计：/)
  await expect(app.top).not.toContainText('优惠券')
})

test('whoever waits for a flash sale buys as it begins', async ({ app, backend, page }) => {
  const start = clockOn(Date.now() + DAY_MS, '08:00')
  await backend.stepTime(start - Date.now())
  await app.signIn()
  await page.clock.setSystemTime(start - HOUR_MS)
  await app.open('/pages/goods/seckill?id=4109')
  await expect(button(app.top, /即将开始/)).toBeDisabled()

  await page.clock.setSystemTime(start - 1000)
  await button(app.top, /立即秒杀/).click()
  await pickFirstSku(app.top)
  await button(skuPicker(app.top), '确认').click()
  await button(app.top, '提交订单').click()
  await payFromWallet(app)
})

test('the slots of a flash sale begin and end while their page is open', async ({ app, page }) => {
  await page.clock.setSystemTime(clockOn(Date.now(), '15:00'))
  await app.open('/pages/activity/seckill/list')
  await expect(tab(app.top, /12:00/)).toContainText('进行中')
  await page.clock.setSystemTime(clockOn(Date.now(), '16:00'))
  await expect(tab(app.top, /12:00/)).toContainText('已结束')
  await expect(tab(app.top, /16:00/)).toContainText('进行中')
  await expect(card(app.top, '抱抱熊')).toContainText('已结束')
})

test('points goods are exchanged without the cashier', async ({ app, backend, page }) => {
  await app.signIn()
  await app.open('/pages/index/user')
  await button(app.top, /积分商城/).click()
  await button(app.top, /手绘星星马克杯/).waitFor()
  await app.scrollToEnd()
  await expect(button(app.top, /积分/)).toHaveCount(7)
  await button(app.top, /手绘星星马克杯/).click()
  await button(app.top, /立即兑换/).click()
  await pickFirstSku(app.top)
  await button(skuPicker(app.top), '确认').click()
  await button(app.top, '提交订单').click()
  await expect(page).toHaveURL(/\/pages\/order\/detail/)
  expect(await backend.control('ledger', { asset: 'point' })).toMatchObject({ available: String(5680 - 1200) })
})

test('activities that are not on say so', async ({ app }) => {
  await app.open('/pages/goods/groupon?id=3008')
  await expect(button(app.top, /未开始/)).toBeEnabled()
  await app.go('/pages/goods/seckill?id=4109')
  await expect(button(app.top, /即将开始/)).toBeDisabled()
  await app.go('/pages/goods/seckill?id=4106')
  await expect(button(app.top, /已售罄/)).toBeDisabled()
  await app.go('/pages/goods/point?id=5004')
  await expect(button(app.top, /已售罄/)).toBeDisabled()
  for (const address of ['groupon?id=3009', 'seckill?id=4110', 'point?id=1', 'point']) {
    await app.open(`/pages/goods/${address}`)
    await expect(app.top).toContainText('活动不存在或已结束')
  }
})

test('a full reduction lists the goods of its categories or its own list', async ({ app, backend }) => {
  await backend.fail('/promotion/reward-activity/get', { status: 500 })
  await app.open('/pages/activity/index?activityId=6001')
  await button(app.top, '重新加载').click()
  await expect(card(app.top, '红富士苹果')).toContainText('满99元减10元')
  await expect(app.top).toContainText(/食品生鲜满减.*满减：满99元减10元满199元减25元/)
  await app.go('/pages/activity/index?activityId=6002')
  await expect(app.top.getByRole('article').first()).toContainText('满2件减20元')
  const queries = (await backend.calls('/product/spu/page')).map(({ query }) => query)
  expect([queries[0], queries.at(-1)]).toEqual([
    { pageNo: '1', pageSize: '8', categoryIds: expect.stringMatching(/^[\d,]+$/) },
    { pageNo: '1', pageSize: '8', ids: expect.stringMatching(/^1009,1100,/) },
  ])
})
