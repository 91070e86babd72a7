import { expectAccessible } from './support/accessible'
import { button, card, skuPicker, tab } from './support/mall'
import { expect, test } from './support/test'

test('a coupon is taken and makes an order cheaper', async ({ app, page }) => {
  await app.signIn()
  await app.open('/pages/coupon/list')
  await button(card(app.top, '小家电直降券'), '立即领取').click()
  await expect(app.toast).toHaveText('领取成功')
  await expect(button(card(app.top, '小家电直降券'), '已领取')).toBeDisabled()
  await expectAccessible(page)

  await tab(app.top, '已领取').click()
  await button(card(app.top, '小家电直降券'), '立即使用').click()
  await expect(app.top).toContainText('满 199.00 元， 减 40.00 元')
  await app.top.getByText('优惠券说明').click()
  await expect(app.top.getByText('指定五款小家电可用。')).toBeVisible()
  await expect(button(app.top, '去商城使用')).toBeVisible()
  await expectAccessible(page)

  await card(app.top, '迷你柴火饭电饭煲').click()
  await button(app.top, '立即购买').click()
  await button(skuPicker(app.top), '立即购买').click()
  await button(app.top, /优惠券/).click()
  await card(app.top, '小家电直降券').click()
  await button(app.top, /确[认定]/).click()
  await expect(button(app.top, /优惠券/)).toContainText('-￥40.00')
})

test('a coupon whose answer was lost is not offered again', async ({ app, backend }) => {
  await app.signIn()
  await app.open('/pages/coupon/list')
  await backend.fail('/promotion/coupon/take', { drop: true })
  await button(card(app.top, '小家电直降券'), '立即领取').click()
  await expect(button(card(app.top, '小家电直降券'), '已领取')).toBeDisabled()
})

test('two taps take one of three coupons, and the goods start afresh', async ({ app, backend }) => {
  await app.signIn()
  await app.open('/pages/coupon/detail?id=8005')
  await tab(app.top, '休闲零食').click()
  await expect(card(app.top, '红富士苹果')).toBeHidden()
  await button(app.top, '立即领取').dblclick()
  await expect(tab(app.top, '新鲜水果')).toHaveAttribute('aria-selected', 'true')
  await expect(card(app.top, '红富士苹果')).toHaveCount(1)
  expect(await backend.calls('/promotion/coupon/take')).toHaveLength(1)
})

test('a visitor sees the coupon centre, and is asked to sign in for the rest', async ({ app }) => {
  await app.open('/pages/coupon/list')
  await expect(card(app.top, '全场满减券')).toBeVisible()
  await app.go('/pages/coupon/list?type=anything')
  await expect(app.top).toContainText('登录后查看优惠券')
  await expect(app.top.locator('[role=tab][aria-selected=true]')).toHaveText('已失效')
})

test('a list too short to scroll still grows when it is pulled up', async ({ app }) => {
  const coupons = button(app.top, /^(立即领取|已领取)$/)
  await app.open('/pages/coupon/list')
  await expect(button(app.top, '上拉加载更多')).toBeInViewport()
  await expect(coupons).toHaveCount(5)
  await app.pullUp()
  await expect(coupons.nth(5)).toBeAttached()
})
