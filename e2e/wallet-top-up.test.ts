/*
 * Follows a signed-in member's top-up from the typed amount through the cashier to the credited
 * balance and the log. Amounts are typed and shown in yuan but travel in cents, and the two tests
 * check that conversion from either side.
 */
import { expectAccessible } from './support/accessible'
import { button } from './support/mall'
import { expect, test } from './support/test'

test.beforeEach(({ app }) => app.signIn())

test('a package is paid for and credited with its bonus', async ({ app, backend, page }) => {
  // 500 cents are 5.00 yuan; with 100.00 paid and a bonus of 2.00 the balance ends at 107.00.
  await backend.control('assets', { balance: 500 })
  await app.open('/pages/pay/recharge')
  // Less than one cent, so it falls below the smallest amount.
  await app.top.getByLabel('充值金额').fill('0.004')
  await button(app.top, '确认充值').click()
  await expect(app.toast).toHaveText('充值金额最低为0.01元')

  await app.top.getByLabel('充值金额').fill('100')
  // Typing the exact amount of a package selects it, as if it had been tapped.
  await expect(app.top.getByRole('button', { pressed: true })).toHaveText('￥100.00')
  await expectAccessible(page)
  await button(app.top, '确认充值').click()
  await button(app.top, '立即支付').click()
  await expect(app.toast).toHaveText('请选择支付方式')
  await app.top.getByRole('radio', { name: /^模拟支付/ }).click()
  await button(app.top, '立即支付').click()
  await button(app.top, '查看订单').click()
  await expect(app.top.getByRole('article').first()).toContainText(/100\.00 元\s*（赠送 2\.00 元）\s*支付状态已支付/)
  await expectAccessible(page)

  await page.goBack()
  await expect(app.top).toContainText('当前余额（元）107.00')
})

test('a top-up that cannot be created keeps its amount; one left unpaid is paid from the log', async ({
  app,
  backend,
  page,
}) => {
  await app.open('/pages/pay/recharge')
  await app.top.getByLabel('充值金额').fill('50001')
  await button(app.top, '确认充值').click()
  await expect(app.toast).toHaveText('单笔充值金额为0.01至50000元')
  await app.top.getByLabel('充值金额').fill('12.3')
  // The code says success but the data holds nothing beyond an id, and the app must still treat it
  // as a failure.
  await backend.fail('/pay/wallet/recharge/create', { answer: { code: 0, msg: '', data: { id: 1 } } })
  await button(app.top, '确认充值').click()
  await expect(app.toast).toHaveText('充值订单创建失败，请稍后重试')
  // The amount is not typed again: this second click works only if the field kept 12.3, which is
  // sent as 1230 cents.
  await button(app.top, '确认充值').click()
  await expect(page).toHaveURL(/\/pages\/pay\/index\?id=\d+&orderType=20&rechargeOrderId=\d+$/)
  const cashierAddress = page.url()
  expect((await backend.calls('/pay/wallet/recharge/create')).at(-1)?.body).toEqual({ payPrice: 1230 })

  await app.go('/pages/pay/recharge-log')
  await button(app.top, '去支付').click()
  // The same address means the same order ids, so the log resumes the unpaid order and does not
  // create another.
  await expect(page).toHaveURL(cashierAddress)
})
