/*
 * Takes a member through the benefits from the catalogue to the refund, and checks the wallet
 * against the amounts on the way. The purchase moves two clocks: the backend's, which advances the
 * order, and the page's, which sets off its next refresh. The other tests start from the catalogue
 * or from existing orders, and make chosen requests fail in order to check the retries.
 */
import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { cashierOn } from './support/cashier'
import { expect, test } from './support/test'

const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name })

test('a benefit is bought, opened by its SMS code, and refunded', async ({ app, backend, page, phone }) => {
  const balance = async () => (await backend.control<{ balance: number }>('assets')).balance
  /** Past the backend's next steps, and on to the page's next refresh. */
  async function wait() {
    await backend.stepTime(30_000)
    await page.clock.runFor(15_000)
  }
  const before = await balance()
  // The clock must be in place before the app opens, so that the page's timers already run on it
  // and wait can set them off.
  await page.clock.install()
  await app.signIn()
  await app.open()
  await button(app.top, '权益兑换').click()
  await button(app.top, '青柠影视会员').click()
  await button(app.top, '立即购买').click()

  const account = app.top.getByRole('textbox', { name: '充值手机号' })
  // This number has the right length but is still refused. The toast, the focus and the empty list
  // of calls show that the form stops it before any checkout is created.
  await account.fill('12812345678')
  await app.top.getByRole('checkbox', { name: '已阅读购买须知，并确认充值账号无误' }).click()
  await expectAccessible(page)
  await button(app.top, '选择支付方式').click()
  await expect(app.toast).toHaveText('请填写正确的充值手机号')
  await expect(account).toBeFocused()
  expect(await backend.calls('/benefit/checkout/create')).toEqual([])
  await account.fill('13812345678')
  await button(app.top, '选择支付方式').click()

  const cashier = cashierOn(page, app.top)
  await cashier.choose(/余额/)
  await cashier.payFromWallet()
  await button(app.top, '发送验证码').click()
  const code = app.top.getByRole('textbox', { name: '验证码' })
  await code.fill('12345')
  await button(app.top, '提交验证码').click()
  await expect(app.toast).toHaveText('请输入6位数字验证码')
  // Going away and coming back must empty the field, so the full code is typed anew rather than
  // added to the five digits.
  await phone.leaveAndReturn()
  await expect(code).toHaveValue('')
  await code.fill('123456')
  await button(app.top, '提交验证码').click()
  await expect(app.top).toContainText('验证码已提交，等待验证结果')
  await wait()
  await expect(app.top).toContainText(/权益已开通.*开通结果/)
  expect(await balance()).toBe(before - 1680)

  // The three buttons are pressed in turn, as each step reveals the next.
  for (const name of ['申请售后', '充值未到账', '提交退款申请']) await button(app.top, name).click()
  await expect(app.top).toContainText(/退款申请已受理.*申请已提交，可在此查看处理进度。/)
  await expect(button(app.top, '提交中')).toBeHidden()
  await wait()
  await expect(app.top).toContainText('已退款')
  // The refund returns the whole 1680, which brings the wallet back to where it began.
  expect(await balance()).toBe(before)
})

test('a visitor meets the login page once, and the orders after signing in', async ({ app, page, phone }) => {
  await app.open('/pages/benefit/index')
  await button(app.top, '我的订单').click()
  await expect(page).toHaveURL(/login\?from=/)
  await phone.pressBackKey()
  // Going back must lead to this notice. A page that sent the visitor to the login again at once
  // would leave no way out.
  await expect(app.top.getByText('登录后查看你的权益订单')).toBeVisible()

  await button(app.top, '重新加载').click()
  await app.top.getByRole('textbox', { name: '手机号' }).fill('13800138000')
  await app.top.getByLabel('密码', { exact: true }).fill('voltara123')
  await app.top.getByRole('checkbox').click()
  await app.top.getByRole('button', { name: '登录', exact: true }).click()
  await expect(app.top.getByRole('article')).toHaveCount(10)
  await expectAccessible(page)
})

test('the catalogue is searched and paged, and asks a failed page again', async ({ app, backend, page }) => {
  const tiles = button(app.top, '选购')
  await backend.fail('/benefit/category/list', { answer: { code: 0, data: {} } })
  await backend.fail('/benefit/product/page', { status: 500 })
  await app.open('/pages/benefit/index')
  await expect(button(app.top, '重新加载')).toBeVisible()
  // A failed load must not be presented as a catalogue with nothing in it.
  await expect(app.top.getByText('0 项权益')).toBeHidden()
  await button(app.top, '重新加载').click()
  await expect(tiles).toHaveCount(12)
  await expectAccessible(page)
  // This time the second page fails. Retrying must add its 12 tiles to the 12 already there, not
  // start over.
  await backend.fail('/benefit/product/page', { status: 500 })
  await app.scrollToEnd()
  await button(app.top, '点击重试').click()
  await expect(tiles).toHaveCount(24)

  // The spaces around the word must not spoil the search.
  await app.top.getByRole('searchbox').fill(' 蛋糕 ')
  await button(app.top, '搜索').click()
  await expect(tiles).toHaveText(/暂时售罄/)
  // Goods that are sold out can still be opened; it is the button for buying them that is
  // disabled.
  await tiles.click()
  await expect(button(app.top, /^暂时售罄$/)).toBeDisabled()
})

test('an order is resumed and cancelled, and another shows its proof under review', async ({ app }) => {
  await app.signIn()
  await app.open('/pages/benefit/order-list')
  await app.top
    .getByRole('article')
    .filter({ hasText: '半夏茶饮' })
    .click({ position: { x: 100, y: 50 } })
  await button(app.top, '恢复支付').click()
  await expect(button(app.top, '去支付')).toBeEnabled()
  await button(app.top, '取消订单').click()
  await button(app.dialog, '确定').click()
  await expect(button(app.top, '再次购买')).toBeVisible()

  await app.go('/pages/benefit/order-detail?id=61010')
  await expect(app.top.getByRole('region', { name: '付款凭证' })).toContainText('已提交，等待审核')
})
