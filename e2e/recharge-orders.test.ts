// What becomes of a top-up once it is ordered.
import { expectAccessible } from './support/accessible'
import { cashierOn } from './support/cashier'
import { button, orderCard, phoneField, tap } from './support/recharge'
import { expect, test } from './support/test'

const LIST = '/pages/recharge/order-list'
const UNPAID = 610100
const CREDITED = 610094
const EXPIRED = 610087
/** The seeded unpaid order is four minutes old. */
const TIME_LEFT_MS = 26 * 60_000

test.beforeEach(({ app }) => app.signIn())

test('an unpaid order expires without a request, and is repeated with its whole number, once', async ({
  app,
  backend,
  page,
}) => {
  const card = orderCard(app.top, UNPAID)
  await app.open('/pages/recharge/index')
  await backend.stepTime(TIME_LEFT_MS - 60_000)
  await page.clock.install()
  await tap(app.top, /^充值订单/)
  await expect(card).toContainText(/待付款.*138\*{4}6021.*付款倒计时\s*00:/s)
  await expectAccessible(page)
  await page.clock.fastForward(60_000)
  await expect(card).toContainText('已过期')
  await expect(button(card, '立即支付')).toBeHidden()
  expect(await backend.calls('/recharge/user-order/list')).toHaveLength(1)

  await tap(card, '再次充值')
  await expect(phoneField(app.top)).toHaveValue('13800006021')
  expect(await app.getStorage('rechargeRepeatDraft')).toBeNull()
  await page.reload()
  await expect(phoneField(app.top)).toHaveValue('')
})

test('the detail reveals the number, and offers a late proof once its countdown has ended', async ({ app, page }) => {
  await page.clock.install()
  await app.open(LIST)
  await tap(app.top, `查看订单 ${UNPAID}`)
  await expect(app.top).toContainText(/话费充值100元\s*待支付\s*支付剩余时间：/)
  await tap(app.top, '显示完整号码')
  await expect(app.top).toContainText('13800006021 中国移动')
  await expectAccessible(page)
  await page.clock.fastForward(TIME_LEFT_MS)
  await expect(app.top).toContainText('订单已过期')
  await tap(app.top, '补交付款凭证')
  await expect(page).toHaveURL(new RegExp(`orderType=1&rechargeOrderId=${UNPAID}$`))
})

test('an order that has just been paid no longer asks for payment on the way back', async ({ app, backend, page }) => {
  const { top } = app
  await backend.control('assets', { balance: 10_000 })
  await app.open(LIST)
  await tap(top, `查看订单 ${UNPAID}`)
  await tap(top, '立即付款')
  const cashier = cashierOn(page, top)
  await cashier.choose(/^余额支付/)
  await cashier.payFromWallet()
  await expect(button(top, '查看订单')).toBeVisible()

  await page.goBack()
  await expect(top).toContainText(/话费充值100元\s*充值中/)
  await page.goBack()
  await expect(orderCard(top, UNPAID)).toContainText('充值中')
})

test('an expired order is found and deleted', async ({ app }) => {
  await app.open(LIST)
  await app.top.getByRole('searchbox').fill(String(EXPIRED))
  await tap(app.top, '搜索')
  await expect(app.top.getByRole('article')).toHaveCount(1)
  await tap(app.top, '删除')
  await tap(app.dialog, '确定')
  await expect(app.toast).toHaveText('已删除')
  await expect(app.top).toContainText('暂无充值订单')
})

test('a ticket with a recording is followed to its refund', async ({ app, backend, page }) => {
  const { top } = app
  await app.open(LIST)
  await tap(orderCard(top, CREDITED), '提交售后')
  await tap(top, '播放录屏教程')
  const tutorial = await top.getByRole('dialog').locator('video').getAttribute('src')
  expect((await page.request.get(tutorial ?? '')).headers()['content-type']).toBe('video/mp4')
  await tap(top, '关闭')
  await tap(top, '提交售后')
  await expect(app.toast).toHaveText('请填写售后理由')

  await top.getByLabel('售后原因').fill('话费没有到账')
  const chooser = page.waitForEvent('filechooser')
  await tap(top, '添加视频')
  await (await chooser).setFiles('sandbox/pictures/videos/orchard.mp4')
  await expect(button(top, '删除录屏')).toBeVisible()
  await expectAccessible(page)
  await button(top, '提交售后').dblclick()
  await expect(app.toast).toHaveText('提交成功')

  const ticket = top.getByRole('article').first()
  await expect(ticket).toContainText(/售后中.*话费没有到账/s)
  expect(await backend.calls('/recharge/user-order-after-sale/add')).toHaveLength(1)
  await tap(ticket, '查看详情')
  await expect(top).toContainText('售后正在处理中...')
  await expect(button(top, '播放录屏视频')).toBeVisible()
  await expectAccessible(page)

  await backend.control('closeRechargeTicket', { orderId: CREDITED, refund: true })
  await app.go(LIST)
  await tap(orderCard(top, CREDITED), '订单已退款')
  await expect(top.getByRole('region', { name: '退款信息' })).toContainText(/全额退款.*95元.*钱包余额/s)
})

for (const [address, path, content] of [
  ['order-list', '/recharge/user-order/list', '订单号：'],
  ['aftersale-list', '/recharge/user-order-after-sale/list', '工单编号'],
  ['aftersale-detail?order=610085', '/recharge/user-order-after-sale/query-by-order-no', '售后正在处理中'],
] as const) {
  test(`${address} offers a retry after a refusal, and claims nothing`, async ({ app, backend }) => {
    await backend.fail(path, { answer: { code: 9, msg: '系统繁忙' } })
    await app.open(`/pages/recharge/${address}`)
    await expect(button(app.top, '重新加载')).toBeVisible()
    await expect(app.top).not.toContainText(/暂无|已关闭/)
    await tap(app.top, '重新加载')
    await expect(app.top).toContainText(content)
  })
}
