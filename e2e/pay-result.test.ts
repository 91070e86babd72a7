/*
 * Follows pay orders through the cashier, result and detail pages to the outcome shown to the
 * payer. A fresh order is created on the backend before each test and shared through the variable
 * order; tests that need another type create their own. backend.fail puts chosen answers in place
 * of real ones, page.clock runs the waiting time ahead, and the calls recorded for READ show how
 * often the pages asked. Clocks, routes and waiters are set up before the step they concern, or
 * the first query could slip by.
 */
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const READ = '/pay/order/get'
const WAITING = '正在查询支付结果...'
/**
 * The price is in cents: 1280 shows up as ￥12.80.
 */
const PARCEL = { orderType: 5, price: 1280, subject: '寄件运费' }

let order: { id: number; no: string }

test.beforeEach(async ({ app, backend }) => {
  await app.signIn()
  order = await backend.control('createPayOrder', PARCEL)
})

test('an unpaid order is asked for five times, and five more after "我已支付"', async ({ app, backend, page }) => {
  await page.clock.install()
  await backend.fail(READ, { status: 500 })
  await app.open(`/pages/pay/result?id=${order.id}&orderType=5`)
  await expect(app.top.getByText(WAITING)).toBeVisible()
  const asked = async () => (await backend.calls(READ)).length

  // round is the number of queries made before the round starts. In the first, counts of 1 to 4
  // are each followed by 2 seconds, which brings on the fifth query and the dialog; the second
  // goes from 6 to 9 and ends at 10. The lower bound inside tolerates a query that came early,
  // while the exact check after the dialog catches one too many.
  for (const round of [0, 5]) {
    for (const query of [1, 2, 3, 4]) {
      await expect.poll(asked).toBeGreaterThanOrEqual(round + query)
      await page.clock.runFor(2000)
    }
    await expect(app.dialog).toContainText('未检测到您的支付结果')
    await expect(app.top.getByText('支付失败')).toBeVisible()
    expect(await asked()).toBe(round + 5)
    await app.dialog.getByRole('button', { name: '我已支付' }).click()
    await expect(app.top.getByText(WAITING)).toBeVisible()
  }

  // The tap that ended the second round has started the asking again, so a running query finds the
  // order closed once the backend is 31 minutes on.
  await backend.stepTime(31 * 60_000)
  await expect(app.top.getByText('该订单已关闭')).toBeVisible()
  await expect(app.top.getByRole('button', { name: /返回./ })).toHaveText(['返回首页', '返回寄件'])
})

test('nothing is asked while the payer is in Alipay, and coming back finds the payment', async ({
  app,
  backend,
  page,
  phone,
}) => {
  await page.clock.install()
  await app.open(`/workbench/payment?id=${order.id}`)
  await app.top.getByRole('button', { name: 'alipay_wap' }).click()
  await page.getByRole('button', { name: '不付款' }).click()
  await expect(app.top.getByText('handedOff')).toBeVisible()

  // Holds the first query until the App has gone to the background, so that its answer arrives
  // while the payer is away. times: 1 leaves the later query alone.
  await page.route(`**${READ}?*`, route => phone.leaveApp().then(() => route.continue()), { times: 1 })
  const lateAnswer = page.waitForResponse(response => response.url().includes(READ))
  await app.go(`/pages/pay/result?id=${order.id}&orderType=5`)
  await (await lateAnswer).finished()
  await backend.control('payerPays')
  // At the two-second pace of the first test, 5 seconds would hold two more queries; the count
  // must stay at 1.
  await page.clock.runFor(5000)
  expect(await backend.calls(READ)).toHaveLength(1)

  await phone.enterApp()
  await expect(app.top.getByText('支付成功')).toBeVisible()
  // Returning once more after the success asks nothing: the total is one query before leaving and
  // one on coming back.
  await phone.leaveAndReturn()
  await expect(app.top.getByText('￥12.80')).toBeVisible()
  expect(await backend.calls(READ)).toHaveLength(2)
  await expectAccessible(page)
})

test("the SDK's success stands while the backend has not heard of it", async ({ app, backend, page }) => {
  await page.clock.install()
  await app.open(`/pages/pay/result?id=${order.id}&orderType=5&payState=success`)
  await expect(app.top.getByText('￥12.80')).toBeVisible()
  // The single read supplies the amount but knows of no payment. It must neither replace the
  // success passed in payState nor start repeated queries.
  await page.clock.runFor(5000)
  await expect(app.top.getByText('支付成功')).toBeVisible()
  expect(await backend.calls(READ)).toHaveLength(1)
})

test('a top-up given up, failed and then paid in Alipay fills the wallet once', async ({ app, backend, page }) => {
  const topUp = await backend.control<typeof order>('createPayOrder', {
    orderType: 20,
    price: 5000,
    merchantOrderId: 71,
  })
  await backend.control('assets', { balance: 0 })
  const cashier = `/workbench/payment?id=${topUp.id}&orderType=20`
  async function inAlipay(choice: string) {
    await app.top.getByRole('button', { name: 'alipay_app' }).click()
    await page.getByRole('dialog', { name: '支付宝' }).getByRole('button', { name: choice }).click()
  }

  await app.open(cashier)
  await inAlipay('取消付款')
  await expect(app.toast).toHaveText('支付已手动取消')
  const read = page.waitForResponse(response => response.url().includes(READ))
  await inAlipay('付款失败')
  await (await read).finished()
  await app.top.getByRole('button', { name: '重新支付' }).click()
  await expect(page).toHaveURL(`/pages/pay/index?id=${topUp.id}&orderType=20&rechargeOrderId=71`)

  await app.open(cashier)
  await inAlipay('确认付款')
  await expect(app.top.getByText('￥50.00')).toBeVisible()
  // 5000 is one top-up of 50.00. Three attempts were made on the same pay order, and the last was
  // the one paid.
  expect(await backend.control('assets')).toMatchObject({ balance: 5000 })
})

test('a paid group order leads to its groups, and a benefit to its own page', async ({ app, backend, page }) => {
  await backend.fail('/trade/order/get-detail', { answer: { code: 0, data: { type: 3, items: [] } } })
  const { id } = await backend.control<typeof order>('createPayOrder')
  await app.open(`/pages/pay/result?id=${id}&orderType=11&payState=success`)
  await app.top.getByRole('button', { name: '我的拼团' }).click()
  await expect(page).toHaveURL('/pages/activity/groupon/order')

  await app.open(`/pages/pay/result?id=${id}&orderType=15`)
  await expect(page).toHaveURL(`/pages/benefit/order-detail?payOrderId=${id}`)
  // The one read belongs to the group order; orderType 15 redirects without asking for the pay
  // order.
  expect(await backend.calls(READ)).toHaveLength(1)
})

test('a pay order is found by its trade number, after a failed try too', async ({ app, backend, page }) => {
  await app.open('/pages/pay/order-detail/index')
  await expect(app.top.getByText('缺少微信支付订单号，请从微信订单中心重新进入')).toBeVisible()
  expect(await backend.calls(READ)).toEqual([])

  await backend.fail(READ, { status: 500 })
  await app.open(`/pages/pay/order-detail/index?outTradeNo=&out_trade_no=${order.no}`)
  await expect(app.top.getByText('网络开小差了，请稍后重试')).toBeVisible()
  await app.top.getByRole('button', { name: '重新加载' }).click()
  await expect(app.top.getByText('订单尚未完成支付')).toBeVisible()
  await expectAccessible(page)
  await app.top.getByRole('button', { name: '查看业务订单' }).click()
  await expect(page).toHaveURL('/pages/send/fastMail')
})

// Each body comes with code 0, so the request itself counts as a success, and the missing or null
// status has to keep the page from claiming payment.
for (const data of [{}, [], { id: 1, status: null }]) {
  test(`a pay order answered as ${JSON.stringify(data)} is not called paid`, async ({ app, backend }) => {
    await backend.fail(READ, { answer: { code: 0, data }, times: 99 })
    await app.open(`/pages/pay/result?id=${order.id}&orderType=5`)
    // A second query shows that the page got past the first answer; without this wait the negative
    // check could pass on a page that had received nothing.
    await expect.poll(async () => (await backend.calls(READ)).length).toBeGreaterThan(1)
    await expect(app.top).not.toContainText('支付成功')
  })
}

test('queries that fail neither toast nor block the way home', async ({ app, backend }) => {
  await backend.fail(READ, { status: 500, times: 99 })
  await app.open(`/pages/pay/result?id=${order.id}&orderType=5`)
  await expect.poll(async () => (await backend.calls(READ)).length).toBeGreaterThan(1)
  // count() does not wait, so it is read after the second query, when the first failure has had
  // its chance to raise a toast.
  expect(await app.toast.count()).toBe(0)
})
