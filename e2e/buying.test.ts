// Whole errands, from finding goods to finding the order again.
import type { Locator } from '@playwright/test'
import { button, payFromWallet } from './support/mall'
import { expect, test } from './support/test'

const HEADPHONES = '云感头戴式'
const HEADPHONES_PAGE = '/pages/goods/index?id=1001'
/** The member price. */
const PRICE_FEN = 45_900
/**
 * The same price as PRICE_FEN in the form shown on screen: 45,900 / 100 = 459.00. Change both
 * together.
 */
const PRICE = '459.00'
const TIME_TO_PAY_MS = 30 * 60_000

const heading = (top: Locator, name: string) => top.getByRole('heading', { name, exact: true })
const newestOrder = (top: Locator) => top.getByRole('article').first()

/**
 * Two buttons share this name: the first opens the choice of variant, and the second, looked for
 * inside that dialog, confirms it. The total at the end shows that the order form is ready to
 * submit.
 */
async function buyNow(top: Locator) {
  await button(top, '立即购买').click()
  await button(top.getByRole('dialog', { name: '选择规格' }), '立即购买').click()
  await expect(top.getByText('合计：')).toContainText(PRICE)
}

test.beforeEach(({ app }) => app.signIn())

test('two fast taps buy once, at the exact price, and there is no way back to paying', async ({
  app,
  backend,
  page,
}) => {
  // A known balance makes the sum exact: 100,000 - 45,900 = 54,100. Paying twice would not even be
  // covered.
  await backend.control('assets', { balance: 100_000 })
  await app.open()
  await app.go(HEADPHONES_PAGE)
  await buyNow(app.top)
  await button(app.top, '提交订单').dblclick()
  await payFromWallet(app)

  await expect(app.top).toContainText(`￥${PRICE}`)
  expect(await backend.calls('/trade/order/create')).toHaveLength(1)
  expect(await backend.control('assets')).toMatchObject({ balance: 100_000 - PRICE_FEN })

  // One step back from the paid order must reach the goods, so neither the form nor the cashier
  // may remain in the history.
  await page.goBack()
  await expect(button(app.top, '立即购买')).toBeVisible()
  await page.goBack()
  await expect(button(app.top, '搜索商品')).toBeVisible()
})

test('goods found by search are bought, followed through every tab, and leave no page behind', async ({
  app,
  backend,
  page,
}) => {
  // The pattern fixes the order within the row: the tab's name as status, then the goods, then the
  // amount. The list of buttons must match completely, so an extra or missing action fails too.
  async function expectUnder(tab: string, labels: string[]) {
    await app.top.getByRole('tab', { name: tab }).click()
    await expect(newestOrder(app.top)).toContainText(new RegExp(`${tab}.*${HEADPHONES}.*订单金额.*${PRICE}`))
    await expect(newestOrder(app.top).getByRole('button')).toHaveText([/订单编号/, ...labels])
  }

  await app.open()
  await button(app.top, '搜索商品').click()
  await app.top.getByPlaceholder('搜索商品、品牌或店铺').fill('降噪耳机')
  await button(app.top, '搜索').click()
  await app.top.getByRole('article').filter({ hasText: HEADPHONES }).click()
  await buyNow(app.top)
  await button(app.top, '提交订单').click()
  await payFromWallet(app)
  await button(app.top, '查看订单').click()

  await expectUnder('待发货', ['查看详情'])
  await backend.control('shipOrder')
  await expectUnder('待收货', ['确认收货', '查看物流'])
  await button(newestOrder(app.top), '确认收货').click()
  await button(app.dialog, '确定').click()
  // Once receipt is confirmed the order must leave this tab by itself, before it is looked for
  // under the next.
  await expect(newestOrder(app.top)).not.toContainText(HEADPHONES)
  await expectUnder('待评价', ['查看物流', '评价'])

  // These are the steps back in reverse order of the visit. The order form, the cashier and the
  // order list are not among them, so they must have left no entry in the history.
  for (const address of [/goods\/index/, /goods\/list/, /index\/search/, /(\/|index\/index)$/]) {
    await page.goBack()
    await expect(page).toHaveURL(address)
  }
  await expect(button(app.top, '搜索商品')).toBeVisible()
  // Hidden pages are counted too, so a page that was left but kept in the document would make this
  // more than one.
  await expect(page.getByRole('main', { includeHidden: true })).toHaveCount(1)
})

test('an order left at the cashier waits after a restart, until its time is up', async ({ app, backend, page }) => {
  await page.clock.install()
  await app.open(HEADPHONES_PAGE)
  await buyNow(app.top)
  await button(app.top, '提交订单').click()
  await expect(heading(app.top, '订单支付')).toBeVisible()

  await app.open('/pages/index/user')
  await app.top.getByRole('button', { name: /待付款/ }).click()
  await expect(newestOrder(app.top)).toContainText(HEADPHONES)
  await button(newestOrder(app.top), '继续支付').click()
  const countdown = app.top.getByText(/订单将在.+后自动关闭/)
  // A few seconds have passed since the order was placed, so the 30 minutes already read 29 and
  // something. Ten minutes later the tens digit must be 1.
  await expect(countdown).toHaveText(/在0+:2\d:\d\d/)
  await page.clock.fastForward('10:00')
  await expect(countdown).toHaveText(/在0+:1\d:\d\d/)

  // The backend and the page keep separate clocks. Both have to pass the limit, or one would still
  // hold the order to be payable.
  await backend.stepTime(TIME_TO_PAY_MS)
  await page.clock.fastForward(TIME_TO_PAY_MS)
  await expect(app.top.getByRole('alert')).toHaveText('订单已超时，可补交真实付款凭证，实付金额将转入余额')
})

test('a pickup order gets its code once it is paid', async ({ app, backend, page }) => {
  // The order is placed directly in the backend and is still unpaid, so the page can first be
  // checked for the absence of the code.
  const { id } = await backend.control<{ id: number }>('placeOrder', {
    items: [{ skuId: 110101, count: 1 }],
    deliveryType: 2,
    pickUpStoreId: 301,
    receiverName: '林知夏',
    receiverMobile: '13800138000',
  })
  await app.open(`/pages/order/detail?id=${id}`)
  await expect(app.top).toContainText('自提地址信息')
  await expect(app.top).not.toContainText('核销信息')

  await button(app.top, '继续支付').click()
  await payFromWallet(app)
  // This returns to the order page opened before the payment, which must now show the new state
  // instead of what it loaded then.
  await page.goBack()
  await expect(app.top.getByRole('img', { name: '核销二维码' })).toBeVisible()
  await expect(button(app.top, '继续支付')).toBeHidden()
})
