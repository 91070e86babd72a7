import type { Locator, Route } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const SETTLEMENT = '/trade/order/settlement'
const CREATE = '/trade/order/create'
const CASHIER = /\/pages\/pay\/index\?id=\d+$/
const MEMBER_WITH_NOTHING = 10003
const TISSUES = { items: [{ skuId: 64303, count: 1 }] }

const confirmPage = (payload: object) => `/pages/order/confirm?data=${encodeURIComponent(JSON.stringify(payload))}`
const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name })
const total = (top: Locator) => top.getByText('合计：')

/** In the editor, whose region wheels open on 北京市 东城区. */
async function saveInBeijing(top: Locator) {
  await button(top, '省市区').click()
  await button(top, '确定地区选择').click()
  await button(top, '保存').click()
}

test.beforeEach(({ app }) => app.signIn())

test('two fast taps make one order, and the way back does not lead to it again', async ({ app, backend, page }) => {
  await app.open()
  await app.go(confirmPage(TISSUES))
  await app.top.getByLabel('订单备注').fill('放门口 & 别敲门')
  await expectAccessible(page)
  await button(app.top, '提交订单').evaluate((submit: HTMLElement) => {
    submit.click()
    submit.click()
  })
  await expect(page).toHaveURL(CASHIER)
  expect(await backend.calls(CREATE)).toMatchObject([
    { body: { ...TISSUES, addressId: 601, remark: '放门口 & 别敲门' } },
  ])

  await page.goBack()
  await expect(page).not.toHaveURL(/\/pages\/(order|pay)\//)
})

test('an ordered row leaves the cart, and the unselected one stays', async ({ app, page }) => {
  const row = (name: string) => app.top.getByRole('listitem').filter({ hasText: name })
  await app.open('/pages/index/cart')
  await app.top.getByRole('checkbox', { name: '全选' }).click()
  await button(app.top, '去结算').click()
  await expect(app.toast).toHaveText('选中商品支持的配送方式冲突，不允许提交')

  await row('蛋糕').getByRole('checkbox').click()
  await button(app.top, '去结算').click()
  await button(app.top, '提交订单').click()
  await expect(page).toHaveURL(CASHIER)

  await app.go('/pages/index/cart')
  await expect(row('蛋糕')).toBeVisible()
  await expect(row('耳机')).toHaveCount(0)
  await expect(row('抽纸')).toHaveCount(0)
})

test('a coupon is taken and given up again, to the fen', async ({ app, page }) => {
  const couponRow = button(app.top, /^优惠券/)
  const picker = app.top.getByRole('dialog', { name: '优惠券' })
  const thirtyOff = picker.getByRole('checkbox', { name: '全场满减券' })
  await app.open(confirmPage({ items: [{ skuId: 100101, count: 1 }] }))
  await expect(total(app.top)).toHaveText('合计：￥459.00')

  await couponRow.click()
  await expect(picker.getByText('不可用原因：订单中没有适用的商品').first()).toBeVisible()
  await picker.getByText('全场满减券').click()
  await expectAccessible(page)
  await button(picker, '确认').click()
  await expect(picker).toBeHidden()
  await expect(couponRow).toContainText('-￥30.00')
  await expect(total(app.top)).toHaveText('合计：￥429.00')

  await couponRow.click()
  await expect(thirtyOff).toBeChecked()
  await thirtyOff.click()
  await button(picker, '确认').click()
  await expect(couponRow).toContainText('2 张可用')
  await expect(total(app.top)).toHaveText('合计：￥459.00')
})

test('a late settlement does not bring the old address back', async ({ app, backend, page }) => {
  await app.open(confirmPage(TISSUES))
  await expect(total(app.top)).toHaveText('合计：￥35.90')
  const held = new Promise<Route>(hold => page.route(`**${SETTLEMENT}`, hold, { times: 1 }))

  await button(app.top, '[默认]').click()
  await button(app.top, '林先生').click()
  await expect(button(app.top, '提交订单')).toBeDisabled()
  await button(app.top, '林先生').click()
  await button(app.top, '沈小姐').click()
  await expect(total(app.top)).toHaveText('合计：￥39.90')

  const lateAnswer = page.waitForResponse(`**${SETTLEMENT}`)
  await (await held).continue()
  await (await lateAnswer).finished()
  await button(app.top, '提交订单').click()
  await expect(page).toHaveURL(CASHIER)
  expect(await backend.calls(CREATE)).toMatchObject([{ body: { addressId: 603 } }])
})

test('a buyer who goes to choose another address while the order is being sent orders to that one alone', async ({
  app,
  backend,
  page,
}) => {
  await app.open(confirmPage(TISSUES))
  await expect(total(app.top)).toHaveText('合计：￥35.90')
  const held = new Promise<Route>(hold => page.route(`**${SETTLEMENT}`, hold, { times: 1 }))
  await button(app.top, '提交订单').tap()
  const priceCheck = await held
  await button(app.top, '[默认]').tap()
  const answer = page.waitForResponse(`**${SETTLEMENT}`)
  await priceCheck.continue()
  await (await answer).finished()

  await button(app.top, '沈小姐').tap()
  await expect(total(app.top)).toHaveText('合计：￥39.90')
  await button(app.top, '提交订单').tap()
  await expect(page).toHaveURL(CASHIER)
  expect(await backend.calls(CREATE)).toMatchObject([{ body: { addressId: 603 } }])
})

/** As browsers do it: a new text in place of each, except where the page asks for none. */
function translate() {
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  const found: Text[] = []
  while (texts.nextNode()) found.push(texts.currentNode as Text)
  for (const text of found)
    if (text.data.trim() && !text.parentElement?.closest('[translate=no]')) text.replaceWith(text.data)
}

test('a page that the browser has translated still shows the new total', async ({ app, page }) => {
  await app.open(confirmPage(TISSUES))
  await expect(total(app.top)).toHaveText('合计：￥35.90')
  await page.evaluate(translate)
  await button(app.top, '[默认]').tap()
  await button(app.top, '林先生').tap()
  await expect(total(app.top)).toHaveText('合计：￥39.90')
})

test('an address that is chosen after the app was started anew over the book is asked for again', async ({
  app,
  page,
}) => {
  await app.open(confirmPage(TISSUES))
  await button(app.top, '[默认]').tap()
  await expect(button(app.top, '新增收货地址')).toBeVisible()
  await page.reload()
  await button(app.top, '沈小姐').tap()
  await expect(app.toast).toHaveText('页面已重新打开，请再选择一次地址')
  await expect(button(app.top, '[默认]')).toContainText('林知夏')
  await expect(app.toast).toBeHidden()
  await button(app.top, '[默认]').tap()
  await button(app.top, '沈小姐').dblclick()
  await expect(total(app.top)).toHaveText('合计：￥39.90')
  expect(await app.toast.allTextContents(), 'the second half of a double click is no unheard choice').toEqual([])
})

test('an address book left without a choice does not answer later', async ({ app, page }) => {
  await app.open(confirmPage(TISSUES))
  await button(app.top, '[默认]').click()
  await expect(button(app.top, '新增收货地址')).toBeVisible()
  await page.goBack()
  await expect(total(app.top)).toBeVisible()

  await app.go('/pages/user/address/list?type=select')
  await button(app.top, '沈小姐').click()
  await expect(total(app.top)).toHaveText('合计：￥35.90')
  await expect(button(app.top, '[默认]')).toContainText('林知夏')
})

test.describe('the chosen address', () => {
  test.beforeEach(async ({ app }) => {
    await app.open(confirmPage(TISSUES))
    await button(app.top, '[默认]').click()
    await button(app.top, '林先生').click()
    await expect(total(app.top)).toHaveText('合计：￥39.90')
    await button(app.top, '林先生').click()
    await button(app.top.getByRole('listitem').filter({ hasText: '林先生' }), '编辑收货地址').click()
  })

  async function leaveBook(top: Locator) {
    await expect(button(top, '新增收货地址')).toBeVisible()
    await button(top, '返回').click()
  }

  test('is shown and priced anew after it has been edited', async ({ app }) => {
    await saveInBeijing(app.top)
    await leaveBook(app.top)
    await expect(total(app.top)).toHaveText('合计：￥35.90')
    await expect(button(app.top, '林先生')).toContainText('东城区')
  })

  test('is not ordered to at its old price when the new one cannot be had', async ({ app, backend }) => {
    await backend.fail(SETTLEMENT, { status: 500 })
    await saveInBeijing(app.top)
    await leaveBook(app.top)
    await expect(app.top.getByText('订单结算失败')).toBeVisible()
    await expect(button(app.top, '提交订单')).toHaveCount(0)
    await button(app.top, '重新加载').click()
    await expect(total(app.top)).toHaveText('合计：￥35.90')
  })

  test('gives way to the default one after it has been deleted', async ({ app }) => {
    await button(app.top, '删除').click()
    await button(app.dialog, '确定').click()
    await leaveBook(app.top)
    await expect(total(app.top)).toHaveText('合计：￥35.90')
    await expect(button(app.top, '[默认]')).toContainText('林知夏')
  })
})

test('a first address is written and chosen, even when the draft could not be priced', async ({ app, backend }) => {
  await app.signIn(MEMBER_WITH_NOTHING)
  await backend.fail(SETTLEMENT, { status: 500 })
  await app.open(confirmPage(TISSUES))
  await button(app.top, '设置收货地址').click()
  await button(app.top, '新增收货地址').click()
  await app.top.getByLabel('收货人').fill('张三')
  await app.top.getByLabel('手机号').fill('13900139000')
  await app.top.getByLabel('详细地址').fill('望湖路18号')
  await saveInBeijing(app.top)
  await button(app.top, '张三').click()
  await expect(total(app.top)).toHaveText('合计：￥35.90')
  await expect(button(app.top, '张三')).toContainText('东城区 望湖路18号')
})

test('goods for pickup only say why they cannot be ordered', async ({ app }) => {
  await app.open(confirmPage({ items: [...TISSUES.items, { skuId: 110101, count: 1 }] }))
  await expect(app.top.getByRole('alert')).toHaveText(/「.+」仅支持到店自提，暂不能在线下单/)
  await expect(button(app.top, '不支持快递配送')).toBeDisabled()
})

test('a points order takes no coupon, and with nothing to pay skips the cashier', async ({ app, page }) => {
  await app.open(confirmPage({ items: [{ skuId: 114501, count: 1 }], pointActivityId: 5001 }))
  await expect(app.top.getByRole('paragraph').filter({ hasText: '兑换积分' })).toContainText('1200')
  await expect(app.top.getByText('免运费')).toBeVisible()
  await expect(app.top.getByText('优惠券')).toHaveCount(0)
  await button(app.top, '提交订单').click()
  await expect(page).toHaveURL(/\/pages\/order\/detail\?id=\d+$/)
})

test('a draft that cannot be priced says why and can be tried again', async ({ app, backend }) => {
  await backend.fail(SETTLEMENT, { answer: { code: 1, msg: '商品库存不足' } })
  await app.open(confirmPage(TISSUES))
  await expect(app.top.getByText('商品库存不足')).toBeVisible()
  await button(app.top, '重新加载').click()
  await expect(total(app.top)).toHaveText('合计：￥35.90')

  await app.go('/pages/order/confirm')
  await expect(app.toast).toHaveText('参数不正确，请检查！')
})

test('an order whose answer was lost is not called failed, and is found under "我的订单"', async ({ app, backend }) => {
  await app.signIn()
  await backend.fail(CREATE, { drop: true })
  await app.open(confirmPage(TISSUES))
  await button(app.top, '提交订单').click()
  await expect(app.dialog).toContainText('订单可能已经创建')
  await button(app.dialog, '我的订单').click()
  await expect(app.top).toContainText(/订单编号[^订]*待付款[^订]*抽纸/)
})
