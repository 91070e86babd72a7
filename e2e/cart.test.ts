import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const CART = '/pages/index/cart'

const row = (top: Locator, name: string) => top.getByRole('listitem').filter({ hasText: name })
const button = (scope: Locator, name: string) => scope.getByRole('button', { name, exact: true })
const total = (top: Locator) => top.getByText('合计：')
const selectAll = (top: Locator) => top.getByRole('checkbox', { name: '全选' })

test('a visitor is asked to log in, and a cart left on the phone is forgotten', async ({ app }) => {
  await app.setStorage('cart-store', { list: [{ id: 1, count: 2 }] })
  await app.open(CART)
  await expect(app.top.getByText('登录后查看购物车')).toBeVisible()
  await expect.poll(() => app.getStorage('cart-store')).toMatchObject({ list: [] })

  await button(app.top, '先去逛逛').click()
  await expect(app.top.getByText('云感头戴式降噪耳机').first()).toBeVisible()
})

test('a cart that could not be read is not called empty', async ({ app, backend }) => {
  await app.signIn(10003)
  await backend.fail('/trade/cart/list', { answer: { code: 500, msg: '系统异常' }, times: 9 })
  await app.open(CART)
  await expect(app.top.getByText('购物车加载失败')).toBeVisible()

  await backend.mend()
  await button(app.top, '重新加载').click()
  await expect(app.top.getByText('购物车空空如也,快去逛逛吧~')).toBeVisible()
})

test('a row that has sold out while selected can be taken out of the order', async ({ app, backend }) => {
  const sku = { id: 1, price: 100, stock: 0, properties: [] }
  const validList = [{ id: 801, count: 1, selected: true, sku, spu: { id: 1, name: '耳机', status: 1, stock: 5 } }]
  await app.signIn()
  await backend.fail('/trade/cart/list', { answer: { code: 0, data: { validList } }, times: 9 })
  await app.open(CART)
  await expect(row(app.top, '耳机')).toContainText('该商品无库存')
  await row(app.top, '耳机').getByRole('checkbox').click()
  await expect
    .poll(() => backend.calls('/trade/cart/update-selected'))
    .toMatchObject([{ body: { ids: [801], selected: false } }])
})

test('a cart of 300 rows is drawn as it is scrolled, and counted whole', async ({ app, backend, page }) => {
  const sku = { price: 100, stock: 9, properties: [] }
  const validList = Array.from({ length: 300 }, (_, at) => ({
    id: at + 1,
    count: 1,
    selected: true,
    sku: { ...sku, id: at + 1 },
    spu: { id: at + 1, name: `第${at + 1}件`, status: 1, stock: 9 },
  }))
  await app.signIn()
  await backend.fail('/trade/cart/list', { answer: { code: 0, data: { validList } }, times: 99 })
  await app.open(CART)
  await expect(total(app.top)).toHaveText('合计：￥300.00')
  await expect(selectAll(app.top)).toBeChecked()
  await expect(row(app.top, '第20件')).toHaveCount(1)
  expect(await app.top.getByRole('listitem').count()).toBeLessThan(100)
  await page.mouse.move(200, 400)
  await expect(async () => {
    await page.mouse.wheel(0, 3000)
    await expect(row(app.top, '第300件')).toBeInViewport({ timeout: 50 })
  }).toPass()
})

test.describe('with goods in the cart', () => {
  test.beforeEach(async ({ app }) => {
    await app.signIn()
    await app.open(CART)
    await expect(total(app.top)).toHaveText('合计：￥568.70')
  })

  test('counts change the total, and 0 removes the row without a question', async ({ app, backend, page }) => {
    await expectAccessible(page)
    await button(row(app.top, '抽纸'), '增加数量').click()
    await expect(total(app.top)).toHaveText('合计：￥598.60')
    await expect.poll(() => backend.calls('/trade/cart/update-count')).toMatchObject([{ body: { id: 802, count: 4 } }])

    await button(row(app.top, '耳机'), '减少数量').click()
    await expect(app.top.getByText('共5件商品')).toBeVisible()
    await expect(total(app.top)).toHaveText('合计：￥119.60')
  })

  test('goods without a common delivery type go to the order only apart', async ({ app, page }) => {
    await selectAll(app.top).click()
    await button(app.top, '去结算 (3)').click()
    await expect(app.toast).toHaveText('选中商品支持的配送方式冲突，不允许提交')

    await row(app.top, '蛋糕').getByRole('checkbox').click()
    await button(app.top, '去结算 (2)').click()
    await expect(page).toHaveURL(/\/pages\/order\/confirm\?/)
    expect(JSON.parse(new URL(page.url()).searchParams.get('data') ?? '')).toEqual({
      items: [
        { skuId: 100101, count: 1, cartId: 801, categoryId: expect.any(Number) },
        { skuId: 64303, count: 3, cartId: 802, categoryId: 85 },
      ],
    })
  })

  test('what cannot be bought says why, and can be picked only for deleting', async ({ app, page }) => {
    const reasons = { 热水袋: '该商品已下架', 月饼: '该商品无库存', 保温杯: '该商品无库存' }
    for (const [name, reason] of Object.entries(reasons)) {
      await expect(row(app.top, name)).toContainText(reason)
      await expect(row(app.top, name).getByRole('checkbox')).toBeDisabled()
    }

    await button(app.top, '编辑').click()
    await page.reload()
    await row(app.top, '热水袋').getByRole('checkbox', { checked: true }).click()
    await row(app.top, '蛋糕').getByRole('checkbox').click()
    await expect(total(app.top)).toHaveText('合计：￥696.70')
    await button(app.top, '删除').click()
    await expect(app.top.getByText('共3件商品')).toBeVisible()
    await expect(button(app.top, '删除')).toBeDisabled()

    await button(app.top, '取消').click()
    await expect(selectAll(app.top)).toBeChecked()
    await expect(total(app.top)).toHaveText('合计：￥0.00')
    await expect(button(app.top, '去结算')).toBeDisabled()
  })
})
