import { expect, test } from './support/test'

const DRAFT = encodeURIComponent(JSON.stringify({ items: [{ skuId: 100101, count: 1 }] }))
const CLAIMS_NOTHING = /不存在|暂无|暂未|还没有|空空如也|新增地址|正在上架|未查询到/

for (const [address, call, shown] of [
  ['/pages/index/index', '/product/spu/page', '已售'],
  ['/pages/index/category', '/product/category/list', '精选商品'],
  ['/pages/index/page?id=501', '/promotion/diy-page/get', '换季'],
  ['/pages/goods/index?id=1001', '/product/spu/get-detail', '立即购买'],
  ['/pages/goods/list?keyword=耳机', '/product/spu/page', '降噪耳机'],
  ['/pages/notice/index', '/system/notice/my-page', '已读'],
  ['/pages/notice/detail?id=2013', '/system/notice/my-get', '版本更新：搜索更快，订单更清楚'],
  ['/pages/public/richtext?id=911', '/promotion/article/get', '核验店长身份'],
  [`/pages/order/confirm?data=${DRAFT}`, '/trade/order/settlement', '提交订单'],
  ['/pages/order/list', '/trade/order/page', '订单编号'],
  ['/pages/order/detail?id=20009', '/trade/order/get-detail', '支付方式'],
  ['/pages/order/aftersale/detail?id=21002', '/trade/after-sale/get', '填写退货'],
  ['/pages/order/express/log?id=20008', '/trade/order/express-track-list', '揽收'],
  ['/pages/goods/seckill?id=4101', '/promotion/seckill-activity/get-detail', '立即秒杀'],
  ['/pages/goods/comment/add?id=20005', '/trade/order/get-detail', '商品质量'],
  ['/pages/activity/groupon/detail?id=31003', '/promotion/combination-record/get-detail', '立即参团'],
  ['/pages/activity/seckill/list', '/promotion/seckill-config/list', '抽纸'],
  ['/pages/activity/point/list', '/promotion/point-activity/page', '马克杯'],
  ['/pages/coupon/detail?id=8004', '/product/spu/list-by-ids', '电饭煲'],
  ['/pages/user/address/list', '/member/address/list', '默认'],
  ['/pages/user/address/edit?id=601', '/member/address/get', '删除'],
  ['/pages/activity/real-name', '/member/user/realname-verifications/current', '已认证'],
  ['/pages/activity/help-center', '/promotion/article/help', '解决方案'],
  ['/pages/activity/business-service', '/member/config/get', 'voltara-service'],
  ['/pages/activity/compute-ecosystem', '/energy/compute-ecosystem/overview', '58%'],
] as const) {
  test(`without an answer ${address.split('?')[0]} offers a retry that works`, async ({ app, backend }) => {
    await app.signIn()
    await backend.fail(call, { status: 0, times: 99 })
    await app.open(address)
    const retry = app.top.getByRole('button', { name: '重新加载' })
    await expect(retry).toBeVisible()
    await expect(app.top).not.toContainText(CLAIMS_NOTHING)

    await backend.mend()
    await retry.click()
    await expect(app.top).toContainText(shown)
    await expect(retry).toBeHidden()
  })
}

// With an empty cart, because the launch reads it too: rows that it brought would take the retry's place by themselves.
test('without an answer the cart offers a retry that works', async ({ app, backend }) => {
  await app.signIn(10003)
  await backend.fail('/trade/cart/list', { status: 0, times: 99 })
  await app.open('/pages/index/cart')
  await expect(app.top).toContainText('购物车加载失败')
  await backend.mend()
  await app.top.getByRole('button', { name: '重新加载' }).click()
  await expect(app.top).toContainText('购物车空空如也')
})

for (const [trouble, fault] of [
  ['without an answer', { status: 0 }],
  ['for an order without a price', { answer: { code: 0, data: {} } }],
] as const) {
  test(`${trouble} the cashier offers a retry that works`, async ({ app, backend }) => {
    await app.signIn()
    const { id } = await backend.control<{ id: number }>('createPayOrder')
    await backend.fail('/pay/order/get', { ...fault, times: 99 })
    await app.open(`/pages/pay/index?id=${id}`)
    await expect(app.top.getByRole('alert')).toHaveText('支付单加载失败，请检查网络后重试')
    await backend.mend()
    await app.top.getByRole('button', { name: '重新加载' }).click()
    await expect(app.top.getByRole('button', { name: '立即支付' })).toBeEnabled()
  })
}

test('the result page can ask again for a pay order that it could not read', async ({ app, backend }) => {
  await app.signIn()
  const { id } = await backend.control<{ id: number }>('createPayOrder')
  await backend.fail('/pay/order/get', { status: 500 })
  await app.open(`/pages/pay/result?id=${id}&payState=success`)
  await app.top.getByRole('button', { name: '重新查询' }).click()
  await expect(app.top).toContainText('50.00')
})

test('a null row leaves the rest of the cart', async ({ app, backend }) => {
  const row = { id: 1, count: 2, selected: true, spu: { id: 1, name: '还在的商品' }, sku: { price: 450, stock: 9 } }
  await backend.fail('/trade/cart/list', { answer: { code: 0, data: { validList: [null, row] } }, times: 9 })
  await app.signIn()
  await app.open('/pages/index/cart')
  await expect(app.top).toContainText('还在的商品')
})

for (const place of ['setup', 'drawing', 'hook']) {
  test(`a page that throws in its ${place} offers a retry and the way back`, async ({ app, page }) => {
    await app.open('/workbench/controls')
    const openFaulty = () => page.evaluate(url => window.workbench.navigateTo(url), `/workbench/faulty?in=${place}`)
    await openFaulty()
    await app.top.getByRole('button', { name: '返回上一页' }).click()
    await expect(page).toHaveURL('/workbench/controls')

    await openFaulty()
    await expect(app.top.getByRole('alert')).toContainText('页面出了点问题')
    await app.setStorage('mended', true)
    await app.top.getByRole('button', { name: '重新加载' }).click()
    await expect(app.top.getByRole('button', { name: '一切正常' })).toBeVisible()
    expect(app.takeUncaught().join()).toContain(`thrown in ${place}`)
  })
}

test('a page that has thrown is tried anew when the user comes back to it', async ({ app, page }) => {
  await app.open('/workbench/faulty?in=drawing')
  await expect(app.top.getByRole('alert')).toContainText('页面出了点问题')
  await page.evaluate(() => window.workbench.navigateTo('/workbench/controls'))
  await app.setStorage('mended', true)
  await page.goBack()
  await expect(app.top.getByRole('button', { name: '一切正常' })).toBeVisible()
  expect(app.takeUncaught().join()).toContain('thrown in drawing')
})

test('a tap that throws is logged and leaves the page standing', async ({ app }) => {
  await app.open('/workbench/faulty?in=tap')
  await app.top.getByRole('button', { name: '一切正常' }).click()
  await expect.poll(() => app.takeUncaught().join()).toContain('thrown in tap')
  await expect(app.top.getByRole('button', { name: '一切正常' })).toBeVisible()
})
