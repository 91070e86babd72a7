// Paying outside the App: on a pay page in a browser, inside WeChat, and by a link that was copied from there.
import type { Locator, Page } from '@playwright/test'
import type { PayOrder } from '../src/tamsel/api/pay/order'
import { expectAccessible } from './support/accessible'
import { cashierOn } from './support/cashier'
import { signInOver } from './support/login-popup'
import { phoneDriver } from './support/phone'
import { test as base, expect } from './support/test'

const SUBMIT = '/pay/order/submit'
const INVOKE_PAGE = '/pages/pay/alipay_invoke/index'
const PAID = '当前订单已完成支付！'
const UNPAID = '当前订单未完成支付，请按照付款引导完成支付'
const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_2 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148 Safari/604.1'

/**
 * Exact names matter here: 登录 would otherwise also match 账号登录, and more than one match makes the
 * click throw.
 */
const tap = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true }).click()

/**
 * The terms are accepted before the final tap, which is looked up inside the dialog, apart from
 * whatever the page behind it shows.
 */
async function signInByPassword(page: Page) {
  await tap(page, '账号登录')
  await page.getByLabel('账号', { exact: true }).fill('13800138000')
  await page.getByLabel('密码', { exact: true }).fill('voltara123')
  await page.getByRole('radio', { name: '我已阅读并同意遵守' }).check()
  await tap(page.getByRole('dialog', { name: '账号登录' }), '登录')
}

/**
 * Waits for 付款成功 before going back, so the payment is complete when the App asks about it.
 */
async function payOnPayPage(page: Page) {
  await tap(page, '确认付款')
  await expect(page.getByText('付款成功')).toBeVisible()
  await tap(page, '返回 Voltara')
}

/**
 * Fixtures are built on demand: an order is created for tests that name it or whose beforeEach
 * does, and within one test both get the same one.
 */
const test = base.extend<{ order: PayOrder }>({
  order: async ({ backend }, use) => use(await backend.control<PayOrder>('createPayOrder')),
})

// Copying the pay link writes to the clipboard, and the test reads it back.
test.use({ permissions: ['clipboard-read', 'clipboard-write'] })

for (const [phoneName, options] of Object.entries({ 'an Android phone': {}, 'an iPhone': { userAgent: IPHONE } })) {
  test.describe(`the browser of ${phoneName}`, () => {
    test.use(options)

    test('follows a share link and buys, though the App is under review', async ({ app, backend, page, phone }) => {
      await phone.set('platform', 'H5')
      // Review mode is switched on in the stored flag and in the backend's answer alike, so the
      // page meets it from both sides. On the platform H5 the purchase must still go through.
      await app.setStorage('mall_review_mode_ios', true)
      await backend.fail('/member/config/review/ios/check', { answer: { code: 0, data: true } })
      // The third part of spm, 1001, is the goods id expected in the address.
      await app.open('/?spm=10002.2.1001.4.1')
      await expect(page).toHaveURL('/pages/goods/index?id=1001')

      // Runs twice: the first attempt is a visitor's and brings up the sign-in, after which the
      // purchase is started again from the goods page.
      const buy = async () => {
        await tap(app.top, '立即购买')
        await tap(app.top.getByRole('dialog', { name: '选择规格' }), '立即购买')
      }
      await buy()
      await signInByPassword(page)
      await expect(app.top.getByRole('dialog')).toHaveCount(0)
      await buy()
      await tap(app.top, '提交订单')
      await expect(app.top.getByRole('radio', { name: /^支付宝支付/ })).toBeChecked()
      await tap(app.top, '立即支付')
      await expect(page.getByRole('heading', { name: '¥459.00' })).toBeVisible()
      await payOnPayPage(page)
      await expect(app.top.getByText('待发货').first()).toBeVisible()

      // Calls without a terminal header are dropped by the empty array, and the set folds repeats,
      // so a single call with another value is enough to fail.
      const terminals = (await backend.calls()).flatMap(({ headers }) => headers.terminal ?? [])
      expect(new Set(terminals)).toEqual(new Set(['20']))
      await app.go('/pages/public/setting')
      await expect(app.top.getByText('Web版（实时更新）')).toHaveCount(2)
    })
  })
}

test.describe('in the WeChat mini program', () => {
  test.beforeEach(async ({ app, order, phone }) => {
    // The platform is set before the App opens, so that its first page already starts as a mini
    // program.
    await phone.set('platform', 'WechatMiniProgram')
    await app.signIn()
    await app.open(`/pages/pay/index?id=${order.id}&orderType=11`)
  })

  test('what compute leaves over is paid with Alipay in a browser, by the copied link', async ({
    app,
    backend,
    browser,
    baseURL,
    extraHTTPHeaders,
    order,
    page,
    phone,
  }) => {
    const cashier = cashierOn(page, app.top)
    await cashier.choose(/^算力\+支付宝\s*（/)
    // Compute covers 5.00, given in the link as computeDeductPrice=500 in cents, and leaves 45.00
    // of the 50.00 order.
    await expect(cashier.amount).toContainText('￥45.00')
    await tap(app.top, '立即支付')
    await expect(app.top.getByRole('tab')).toHaveText(['支付宝扫码支付', '复制链接支付'])
    await app.top.getByRole('tab', { name: '复制链接支付' }).click()
    await expectAccessible(page)
    await tap(app.top, '点击复制')
    await expect(app.toast).toContainText('请粘贴到浏览器里打开并完成付款')
    const link = await page.evaluate(() => navigator.clipboard.readText())
    // The link has to carry the payment method and the deduction, since the browser it is pasted
    // into knows nothing of the choices made here.
    expect(link).toBe(
      `https://h5.voltara.example/#${INVOKE_PAGE}?id=${order.id}&payment=alipay_wap&orderType=11&appId=1&useCompute=1&computeDeductPrice=500`,
    )
    // Showing the code and copying the link share a single submit.
    expect(await backend.calls(SUBMIT)).toHaveLength(1)
    await phone.leaveApp()

    // A page from browser.newPage has its own context, so the base address and headers are handed
    // over explicitly, and there is no session, hence the sign-in below.
    const elsewhere = await browser.newPage({ baseURL, extraHTTPHeaders })
    await phoneDriver(elsewhere).set('platform', 'H5')
    // Just the hash is taken over, which runs the copied route on the test's own server instead of
    // the host named in the link.
    await elsewhere.goto(`/${new URL(link).hash}`)
    await signInByPassword(elsewhere)
    await expect(elsewhere.getByRole('heading', { name: '¥45.00' })).toBeVisible()
    await payOnPayPage(elsewhere)
    await expect(elsewhere.getByText(PAID)).toBeVisible()
    await elsewhere.close()

    await phone.enterApp()
    await expect(app.top.getByText(PAID)).toBeVisible()
    await tap(app.top, '查看订单')
    await expect(page).toHaveURL('/pages/order/list')
  })

  test('a scanned code is found paid without a tap', async ({ app, backend, page }) => {
    await tap(app.top, '立即支付')
    // A broken image can be visible too but has a naturalWidth of 0, so this proves that the code
    // has loaded.
    await expect(app.top.getByAltText('付款二维码')).not.toHaveJSProperty('naturalWidth', 0)
    await expectAccessible(page)
    await backend.control('payerPays')
    await expect(app.top.getByText(PAID)).toBeVisible()
    await expect(app.top.getByRole('heading', { name: '支付成功' })).toBeVisible()
  })

  test('a payer whose session ends over the code signs in, and is told of their payment', async ({ app, backend }) => {
    await tap(app.top, '立即支付')
    await app.top.getByAltText('付款二维码').waitFor()
    // The session ends before the payment is made, so the payer has to sign in before the page can
    // learn of it.
    await backend.expireTokens(true)
    await backend.control('payerPays')
    await signInOver(app.top)
    await expect(app.top.getByText(PAID)).toBeVisible()
  })

  test('a code that got no answer can be asked for again', async ({ app, backend }) => {
    // The failure hits the first submit; the tap on 重新加载 asks for the code again.
    await backend.fail(SUBMIT, { status: 0 })
    await tap(app.top, '立即支付')
    await tap(app.top, '重新加载')
    await expect(app.top.getByAltText('付款二维码')).toBeVisible()
  })

  test("WeChat pays through the container's own payment", async ({ app, page }) => {
    const cashier = cashierOn(page, app.top)
    await cashier.choose(/^微信支付/)
    for (const name of ['立即支付', '确认付款']) await cashier.tap(name)
    await expect(app.top.getByRole('heading', { name: '支付成功' })).toBeVisible()
  })
})

test.describe('a pay link', () => {
  test('in the App says how it went on every return', async ({ app, order, page }) => {
    const link = `${INVOKE_PAGE}?id=${order.id}&orderType=11`
    await app.signIn()
    await app.open(link)
    await tap(page, '不付款，返回 Voltara')
    await expect(app.top.getByText(UNPAID)).toBeVisible()
    await tap(app.top, '我知道了')
    // The same link is opened a second time, to check that having reported the first return does
    // not silence the next.
    await app.go(link)
    await tap(page, '确认付款')
    await expect(app.top.getByText(PAID)).toBeVisible()
  })

  test('in a browser does not send back whoever returns unpaid, until they ask for it', async ({
    app,
    backend,
    order,
    page,
    phone,
  }) => {
    await phone.set('platform', 'H5')
    await app.signIn()
    await page.goto(`${INVOKE_PAGE}?id=${order.id}`)
    await tap(page, '返回 Voltara')
    await expect(app.top.getByText(UNPAID)).toBeVisible()
    // Coming back unpaid must show the message without submitting again, or the payer would be
    // sent straight back to the pay page.
    expect(await backend.calls(SUBMIT)).toHaveLength(1)

    // A reload counts as asking and leads to the pay page again, as does 重新支付 further down.
    await page.reload()
    await tap(page, '返回 Voltara')
    await tap(app.top, '我知道了')
    await tap(app.top, '重新支付')
    await payOnPayPage(page)
    await expect(app.top.getByText(PAID)).toBeVisible()
  })

  test('spends no balance, and opens only https', async ({ app, backend, order, phone }) => {
    await app.signIn()
    await app.open(`${INVOKE_PAGE}?id=${order.id}&payment=wallet`)
    await expect(app.top.getByText('当前支付方式暂不可用')).toBeVisible()
    await app.go(`${INVOKE_PAGE}?id=${order.id}&payContent=http://pay.test/`)
    await expect(app.toast).toHaveText('支付地址无效，请稍后重试')
    // Neither refusal may have side effects: no submit for the wallet, and no page opened for the
    // http address. Comparing both lists at once shows which of them was not empty.
    expect([await backend.calls(SUBMIT), await phone.calls('openWeb')]).toEqual([[], []])
  })

  test("in WeChat's browser says that its code is saved only once that was handed over", async ({
    app,
    order,
    page,
    phone,
  }) => {
    await phone.set('platform', 'WechatOfficialAccount')
    await app.signIn()
    await app.open(`${INVOKE_PAGE}?id=${order.id}`)
    await expect(app.top.getByAltText('付款二维码')).not.toHaveJSProperty('naturalWidth', 0)
    // The route is blocked once the image is on screen, so the abort hits the fetch made for
    // saving and not the picture itself. With no file to hand over, the App asks for a long press
    // instead of reporting success.
    const code = '**/qr/alipay?*'
    await page.route(code, route => route.abort())
    await tap(app.top, '保存')
    await expect(app.toast).toHaveText('请长按图片保存')

    await page.unroute(code)
    // The listener is registered before the tap, since the download may begin at once. Its file
    // name contains digits that the test does not fix, hence the pattern below.
    const downloading = page.waitForEvent('download')
    await tap(app.top, '保存')
    await expect(app.toast).toHaveText('图片保存成功')
    expect((await downloading).suggestedFilename()).toMatch(/^image-\d+\.svg$/)
  })

  test("in WeChat's browser asks a visitor to sign in", async ({ app, order, page, phone }) => {
    await phone.set('platform', 'WechatOfficialAccount')
    await app.open(`${INVOKE_PAGE}?id=${order.id}`)
    // Matched as a pattern, so that parameters after the login path do not matter.
    await expect(page).toHaveURL(/\/pages\/index\/login/)
  })
})
