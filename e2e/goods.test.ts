import type { Locator, Route } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const HEADPHONES = 1001
/** 49.00 a piece; its first colour is sold out in the first size. */
const SHIRT = 1050
/** Reduced for members, under a reward activity, and sold out in its first pair. */
const DRESS = 1009
const KEYBOARD = 1061
const SOLD_OUT = 1135
/** Its reduced price runs out nine and a half hours from now. */
const REDUCED_TODAY = 1046
const MEMBER_WITH_NOTHING = 10003

const TALL_PICTURE = '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="2000"/>'

const goods = (id: number) => `/pages/goods/index?id=${id}`
const button = (within: Locator, name: string) => within.getByRole('button', { name, exact: true })

async function openPicker(top: Locator, by = '加入购物车') {
  await button(top, by).click()
  return top.getByRole('dialog', { name: '选择规格' })
}

test('a reduced price that runs out under the open page is withdrawn', async ({ app, backend, page }) => {
  await app.open(goods(REDUCED_TODAY))
  await expect(app.top).toContainText('直降￥13.10')
  await backend.stepTime(10 * 3_600_000)
  await page.clock.setSystemTime(Date.now() + 10 * 3_600_000)
  await expect(app.top).not.toContainText('直降')
})

test('three pieces of a chosen pair reach the cart, once', async ({ app, backend, page }) => {
  await app.signIn(MEMBER_WITH_NOTHING)
  await app.open(goods(SHIRT))
  await expect(button(app.top, '选择 请选择商品规格')).toBeVisible()
  const picker = await openPicker(app.top)
  await expect(picker.getByRole('button', { pressed: true })).toHaveText(['小恐龙'])
  await expect(button(picker, '100cm')).toBeDisabled()
  await button(picker, '加入购物车').click()
  await expect(app.toast).toHaveText('请选择规格')

  await button(picker, '110cm').click()
  await button(picker, '增加数量').click({ clickCount: 2 })
  await expectAccessible(page)
  await backend.fail('/trade/cart/add')
  await button(picker, '加入购物车').click()
  await expect(app.toast).not.toHaveText('请选择规格')
  await backend.fail('/trade/cart/add', { delayMs: 300 })
  await button(picker, '加入购物车').dblclick()
  await expect(picker).toBeHidden()
  await expect(app.top.getByText(/:小恐龙 .+:110cm/)).toBeVisible()

  await app.go('/pages/index/cart')
  await expect(app.top.getByText('合计：￥147.00')).toBeVisible()
  await expect(app.top.getByRole('button', { name: /购物车/ })).toHaveText('购物车3')
})

test('buying hands one line to the confirm page', async ({ app, page }) => {
  await app.signIn()
  await app.open(goods(KEYBOARD))
  const picker = await openPicker(app.top, '立即购买')
  await button(picker, '增加数量').click()
  await button(picker, '立即购买').click()
  await expect(page).toHaveURL(/order\/confirm/)
  expect(JSON.parse(new URL(page.url()).searchParams.get('data') ?? '')).toEqual({
    items: [{ skuId: 106101, count: 2, categoryId: expect.any(Number) }],
  })
})

test('a guest who buys is asked to log in, and stays', async ({ app, page }) => {
  await app.open(goods(KEYBOARD))
  const picker = await openPicker(app.top, '立即购买')
  await button(picker, '立即购买').click()
  await expect(picker).toBeHidden()
  await expect(app.top.getByText('短信登录').first()).toBeVisible()
  await expect(page).toHaveURL(goods(KEYBOARD))
})

test('a member who logs in on the page sees their own price and coupons', async ({ app }) => {
  await app.open(goods(HEADPHONES))
  await button(app.top, '收藏').click()
  await app.top.getByText('账号登录').click()
  const signIn = app.top.getByRole('dialog', { name: '账号登录' })
  await signIn.getByLabel('账号', { exact: true }).fill('13800138000')
  await signIn.getByRole('radio', { name: '我已阅读并同意' }).check()
  await signIn.getByLabel('密码', { exact: true }).fill('voltara123')
  await button(signIn, '登录').click()

  await expect(app.top.getByText('会员折扣')).toBeVisible()
  await app.top.getByRole('button', { name: '领券' }).click()
  await expect(app.top.getByRole('article', { name: '全场满减券' })).toContainText('已领取')
})

test('the banner follows the SKU that the picker holds, not the cheapest', async ({ app, backend }) => {
  const skus = [{ id: 106101 }, { id: 106102, promotionType: 4, promotionPrice: 16590, promotionEndTime: 0 }]
  const rewardActivity = { id: 6001, rules: [{ description: '满99元减10元' }] }
  await backend.fail('/trade/order/settlement-product', { answer: { code: 0, data: [{ skus, rewardActivity }] } })
  await app.open(goods(KEYBOARD))
  await expect(app.top.getByText('满99元减10元'), 'settlement has answered').toBeVisible()
  await expect(app.top.getByText('直降')).toHaveCount(0)
  const picker = await openPicker(app.top)
  await button(picker, '茶轴').click()
  await expect(picker).toContainText(/￥165\.90\s*限时优惠\s*￥189\.00/)
  await expect(app.top.getByText('直降￥23.10')).toBeVisible()
  await expect(app.top.getByText('距结束仅剩')).toHaveCount(0)
  await button(picker, '茶轴').click()
  await expect(app.top.getByText('直降')).toHaveCount(0)
})

test('while the picker holds nothing, the cheapest reduced SKU has the banner', async ({ app, page }) => {
  await app.signIn()
  await app.open(goods(DRESS))
  await expect(app.top.getByText('直降')).toBeVisible()
  await expectAccessible(page)
  await app.top.getByText('满2件减20元').click()
  await app.top.getByRole('button', { name: /满2件减20元;满3件减50元 \d{4}\.\d\d\.\d\d - / }).click()
  await expect(page).toHaveURL('/pages/activity/index?activityId=6002')
})

test('a coupon is taken once, and a percentage reads as one', async ({ app, backend, page }) => {
  await app.signIn(MEMBER_WITH_NOTHING)
  await app.open(goods(1002))
  await app.top.getByRole('button', { name: '领券' }).click()
  const coupon = app.top.getByRole('article', { name: '美妆个护 8.5 折券' })
  await expect(coupon.getByText('8.5折', { exact: true })).toBeVisible()
  await expectAccessible(page)
  await backend.fail('/promotion/coupon/take', { delayMs: 300 })
  await button(coupon, '立即领取').dblclick()
  await expect(app.toast).toHaveText('领取成功')
  await expect(coupon.getByText('已领取')).toBeVisible()
  expect(await backend.calls('/promotion/coupon/take')).toHaveLength(1)
})

test('the favourite mark changes only when the backend agrees', async ({ app, backend, page }) => {
  await app.signIn(MEMBER_WITH_NOTHING)
  await app.open(goods(HEADPHONES))
  await button(app.top, '收藏').click()
  await expect(button(app.top, '已收藏')).toBeVisible()
  await page.reload()
  await backend.fail('/product/favorite/delete', { answer: { code: 500, msg: '系统繁忙' } })
  await button(app.top, '已收藏').click()
  await expect(app.toast).toHaveText('系统繁忙')
  await button(app.top, '已收藏').click()
  await expect(app.toast).toHaveText('取消收藏')
  await expect(button(app.top, '收藏')).toBeVisible()
})

test('the tabs lead to their sections, under a clock that can be read', async ({ app, page, phone }) => {
  const tabs = app.top.getByRole('navigation', { name: '商品导航' })
  await app.open(goods(HEADPHONES))
  await expect(button(app.top, '查看全部')).toBeVisible()
  await expectAccessible(page)
  expect(await phone.get('systemBars')).toMatchObject({ darkIcons: true })
  await app.scrollToEnd()
  for (const name of ['详情', '评价', '商品']) {
    await button(tabs, name).click()
    await expect(app.top.getByRole('heading', { name: name === '商品' ? '云感头戴式' : name })).toBeInViewport()
    await expect(tabs.locator('[aria-current=true]')).toHaveText(name)
  }
})

test('a tapped section stays in aim while the pictures above it arrive', async ({ app, backend, page }) => {
  const description = `${'<p>纯棉面料</p>'.repeat(40)}<img src="https://img.voltara.example/late.svg">`
  await page.clock.setFixedTime(Date.now())
  const picture = new Promise<Route>(hold => void page.route('**/late.svg', hold))
  await backend.fail('/product/spu/get-detail', { answer: { code: 0, data: { id: SHIRT, description } } })
  await app.open(goods(SHIRT))
  await app.top.getByText('纯棉面料').nth(10).scrollIntoViewIfNeeded()
  await button(app.top, '评价').click()
  await (await picture).fulfill({ contentType: 'image/svg+xml', body: TALL_PICTURE })
  await expect(app.top.locator('img[src$="late.svg"]')).toHaveCSS('height', '2000px')
  await expect(app.top.getByRole('heading', { name: '评价' })).toBeInViewport()
})

test('a description shows its text and runs nothing', async ({ app, backend, page }) => {
  const description = '<p>纯棉面料</p><img src="x" onerror="document.documentElement.dataset.attack = 1">'
  await backend.fail('/product/spu/get-detail', { answer: { code: 0, data: { id: SHIRT, name: 'T 恤', description } } })
  await app.open(goods(SHIRT))
  await expect(app.top.getByText('纯棉面料')).toBeVisible()
  await expect(page.locator('[onerror], [data-attack]')).toHaveCount(0)
})

test('goods that are sold out, off sale or not named', async ({ app, backend, page }) => {
  await app.open('/pages/goods/index')
  await expect(app.top.getByText('商品不存在或已下架')).toBeVisible()
  expect(await backend.calls('/product/spu/get-detail')).toEqual([])

  await app.open(goods(SOLD_OUT))
  await expect(button(app.top, '已售罄')).toBeDisabled()
  await expect(button(await openPicker(app.top, '选择 请选择商品规格'), '立即购买')).toBeVisible()

  await app.open(goods(1102))
  await button(app.top, '再逛逛').click()
  await expect(page).toHaveURL('/pages/goods/list')
})

test.describe('the activity pickers', () => {
  test.beforeEach(({ app }) => app.open('/workbench/pickers'))

  test('a group totals its pieces', async ({ app }) => {
    const picker = await openPicker(app.top, '参团')
    await expect(picker.getByText('3人团')).toBeVisible()
    await button(picker, '增加数量').click()
    await picker.getByRole('button', { name: /￥\s*39\s*\.80\s*参与拼团/ }).click()
    await expect(app.toast).toHaveText('规格 1 × 2')
  })

  test('a flash sale preselects nothing, and stops at its limit or the stock', async ({ app }) => {
    const picker = await openPicker(app.top, '秒杀')
    await expect(picker).toContainText(/￥69\.90\s*秒杀价\s*库存6件/)
    await button(picker, '确认').click()
    await expect(app.toast).toHaveText('请选择规格')
    await button(picker, '滋润型').click()
    await expect(button(picker, '增加数量')).toBeDisabled()
    await button(picker, '清爽型').click()
    await button(picker, '增加数量').click()
    await expect(button(picker, '增加数量')).toBeDisabled()
    await button(picker, '确认').click()
    await expect(app.toast).toHaveText('规格 1 × 2')
  })

  test('points goods cost points, and cash on top', async ({ app }) => {
    const picker = await openPicker(app.top, '积分')
    await button(picker, '滋润型').click()
    await expect(picker).toContainText('1200 +￥9.90')
    await expect(button(picker, '增加数量')).toBeDisabled()
  })
})

test('comments that did not load are offered again, not called missing', async ({ app, backend }) => {
  await backend.fail('/product/comment/page', { status: 500 })
  await app.open('/pages/goods/index?id=1001')
  await expect(app.top).toContainText('评价加载失败')
  await expect(app.top).not.toContainText('期待您的第一个评价')

  await app.top.getByRole('button', { name: '重新加载' }).click()
  await expect(app.top.getByRole('button', { name: '查看全部' })).toBeVisible()
})
