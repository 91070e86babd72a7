// Brands, their stores, and the stores where an order is picked up.
import { expectAccessible } from './support/accessible'
import { button, tab } from './support/mall'
import { expect, test } from './support/test'

const PICKUP_STORES = '/pages/user/goods_details_store/index'

test('a brand leads to its store, which shows only its own goods', async ({ app, backend, page }) => {
  await app.open('/pages/brand/list')
  await expect(button(app.top, /街角甜花铺/)).toContainText('暂无评分 · 销量暂无')
  await expectAccessible(page)

  await backend.fail('/product/spu/page', { status: 500 })
  await button(app.top, /软绵绵母婴/).click()
  await expect(app.top).toContainText('新手爸妈慢慢来')
  await button(app.top, '店铺加载失败，点击重试').click()
  await expect(app.top).toContainText('1 件装修商品已下架或不可用')
  await expect(app.top).not.toContainText('店铺精选')
  await expectAccessible(page)

  await tab(app.top, '上新').click()
  await expect(app.top).toContainText(/店铺精选.*上新4 件商品/)
  await button(app.top, /搜索店内商品/).click()
  await expect(page).toHaveURL('/pages/goods/list?storeId=205')
})

test('pickup stores get their distances, and the position is reported once', async ({ app, backend, page, phone }) => {
  await phone.script('openUrl', { answer: { ok: true } })
  await app.signIn()
  await app.open('/pages/index/search')
  await app.go(PICKUP_STORES)
  await button(app.top, '查看地图').first().click()
  await expect.poll(() => phone.calls('openUrl')).toEqual([expect.stringContaining('39.9968,116.4712')])

  await button(app.top, '获取位置').click()
  await button(app.dialog, '同意并继续').click()
  await page.getByRole('button', { name: '允许', exact: true }).click()
  await expect(app.top.getByRole('listitem').first()).toContainText(/竹影巷店.*距离\d+\.\d\d千米/)
  await expectAccessible(page)
  await button(app.top, '获取位置').click()
  await expect.poll(() => backend.calls('/trade/delivery/pick-up-store/list')).toHaveLength(3)
  expect(await backend.calls('/app/device/report-location')).toHaveLength(1)

  await button(app.top, /竹影巷店/).click()
  await expect(page).toHaveURL('/pages/index/search')
})

test('a tap for the position is answered, also after a refusal', async ({ app }) => {
  await app.signIn()
  await app.open(PICKUP_STORES)
  await button(app.top, '获取位置').click()
  await button(app.dialog, '暂不使用').click()
  await expect(app.toast).toHaveText('已取消定位，可继续使用其他功能')
  await expect(app.toast).toBeHidden()
  await button(app.top, '获取位置').click()
  await expect(app.toast).toHaveText('已取消定位，可继续使用其他功能')
})

test('with location switched off, the way to the settings is offered', async ({ app, phone }) => {
  await phone.set('locationEnabled', false)
  await app.signIn()
  await app.open(PICKUP_STORES)
  await button(app.top, '获取位置').click()
  await button(app.dialog, '同意并继续').click()
  await expect(app.dialog).toContainText('系统定位服务已关闭。')
  await button(app.dialog, '去设置').click()
  await expect.poll(() => phone.calls('openAppSettings')).toHaveLength(1)
})

test('the season’s page leads to what nothing else does', async ({ app, page }) => {
  await app.signIn()
  await app.open()
  await app.top.getByLabel('精选活动5').dispatchEvent('click')
  await expect(page).toHaveURL('/pages/index/page?id=501')
  await button(app.top.getByRole('dialog'), /关闭/).click()
  for (const [entry, title] of [
    ['余额充值', '充值'],
    ['自提门店', '选择自提门店'],
    ['品牌', '全部品牌'],
  ] as const) {
    await app.top.getByText(entry, { exact: true }).dispatchEvent('click')
    await expect(app.top.getByRole('heading', { name: title, exact: true })).toBeVisible()
    await page.goBack()
    await expect(page).toHaveURL('/pages/index/page?id=501')
  }
})

test('brands that are answered as no list are offered again', async ({ app, backend }) => {
  await backend.fail('/product/store/list', { answer: { code: 0, data: {} } })
  await app.open('/pages/brand/list')
  await app.top.getByText('加载失败，点击重试').click()
  await expect(app.top).toContainText('Voltara自营')
})
