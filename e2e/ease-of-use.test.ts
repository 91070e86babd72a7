// What every page gets from the kit, the styles and the shared controls: with a keyboard, large text or a bad line.
import type { Locator } from '@playwright/test'
import { dragCaptcha } from './support/captcha'
import { cutControls, doubleTextSize } from './support/large-text'
import { expect, test } from './support/test'

const CART = '/pages/index/cart'
const LOGIN = '/pages/index/login'
const SEARCH = '/pages/index/search'
const NEW_ADDRESS = '/pages/user/address/edit'

const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name, exact: true })
const field = (scope: Locator, name: string) => scope.getByLabel(name, { exact: true })

/** Whether a finger hits it everywhere in an area of this size around its middle; by default, from top to bottom. */
const isHit = (control: Locator, area?: { width: number; height: number }) =>
  control.evaluate((element, area) => {
    const box = element.getBoundingClientRect()
    const { width, height } = area ?? { width: 2, height: box.height }
    const isOwn = (x: number, y: number) =>
      element.contains(document.elementFromPoint(box.left + box.width / 2 + x, box.top + box.height / 2 + y))
    const [x, y] = [width / 2 - 1, height / 2 - 1]
    return isOwn(-x, 0) && isOwn(x, 0) && isOwn(0, -y) && isOwn(0, y)
  }, area)

test('nothing is typed in letters so small that an iPhone would zoom', async ({ app }) => {
  await app.signIn()
  for (const address of [CART, SEARCH, NEW_ADDRESS, '/workbench/controls']) {
    await app.open(address)
    const entries = app.top.locator('input:not([type=radio], [type=checkbox]), textarea')
    await entries.first().fill('1')
    const sizes = await entries.evaluateAll(all =>
      all.map(entry => Number.parseFloat(getComputedStyle(entry).fontSize)),
    )
    expect(Math.min(...sizes), address).toBeGreaterThanOrEqual(16)
  }
})

test('a focused field comes out from under the bars, and again when the keyboard rises', async ({ app, page }) => {
  await page.setViewportSize({ width: 390, height: 520 })
  await app.signIn()
  await app.open(CART)
  const count = app.top.getByRole('textbox', { name: '数量' }).nth(2)
  await count.focus()
  await expect.poll(() => isHit(count)).toBe(true)

  await page.setViewportSize({ width: 390, height: 340 })
  await expect.poll(() => isHit(count)).toBe(true)
})

test('a failed submit leads to the first wrong field, and typing in another does not', async ({ app, page }) => {
  await page.setViewportSize({ width: 390, height: 300 })
  await app.signIn()
  await app.open(NEW_ADDRESS)
  await app.scrollToEnd()
  await button(app.top, '保存').click()
  await expect(field(app.top, '收货人')).toBeFocused()
  expect(await isHit(field(app.top, '收货人'))).toBe(true)

  await field(app.top, '手机号').pressSequentially('13800138000')
  await expect(field(app.top, '手机号')).toHaveValue('13800138000')
  await field(app.top, '收货人').fill('林知夏')
  await button(app.top, '保存').click()
  await expect(button(app.top, /省市区/)).toBeFocused()
})

test('so does a form that says its errors in a toast, and one in a sheet', async ({ app }) => {
  await app.open(LOGIN)
  await app.top.getByRole('checkbox').check()
  await field(app.top, '手机号').fill('13800138000')
  await button(app.top, '登录').click()
  await expect(app.toast).toHaveText('请输入密码')
  await expect(field(app.top, '密码')).toBeFocused()

  await button(app.top, '忘记密码?').click()
  const sheet = app.top.getByRole('dialog')
  await button(sheet, '确认').click()
  await expect(field(sheet, '手机号')).toBeFocused()
})

test('a question gives the focus back to the button that asked, which the answering key does not press again', async ({
  app,
}) => {
  await app.signIn()
  await app.open('/pages/ai/index')
  await button(app.top, '打开历史会话').click()
  const rename = button(app.top, '重命名').first()
  await rename.click()
  await app.dialog.getByRole('textbox').press('Enter')
  await expect(rename).toBeFocused()
  await expect(rename).toHaveCSS('outline-style', 'none')

  const remove = button(app.top, '删除').first()
  await remove.press('Enter')
  await expect(app.dialog).toHaveAccessibleDescription(/^确定删除「.+」吗？$/)
  await button(app.dialog, '取消').click()
  await expect(remove).toBeFocused()

  // One more Enter on a main button would send again what the member has just declined.
  await app.open('/pages/public/setting')
  const main = button(app.top, '退出登录')
  await main.click()
  await button(app.dialog, '取消').press('Enter')
  await expect(app.dialog).toBeHidden()
  await expect(main).not.toBeFocused()
})

test('the sign-in sheet keeps the focus when its next screen replaces the button that led to it', async ({ app }) => {
  await app.open(CART)
  await button(app.top, '去登录').click()
  await button(app.top, '账号登录').click()
  await expect(app.top.getByRole('dialog', { name: '账号登录' })).toBeFocused()
})

test('pictures that fail leave placeholders, and come when the line is back', async ({ app, page }) => {
  await page.route(/\.(png|webp|jpg|svg)(\?|$)/, route => route.abort())
  const broken = () =>
    app.top
      .locator('img')
      .evaluateAll((all: HTMLImageElement[]) =>
        all.filter(picture => picture.complete && !picture.naturalWidth).map(each => getComputedStyle(each).content),
      )
  await app.signIn(10003)
  for (const address of ['/pages/index/user', CART]) {
    await app.open(address)
    await expect.poll(async () => (await broken()).length).toBeGreaterThan(4)
    await expect.poll(broken).not.toContain('normal')
  }

  await app.top.getByText('购物车空空如也').waitFor()
  await page.unrouteAll()
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await expect(app.top.locator('.v-empty img')).toHaveCSS('content', 'normal')
  await expect.poll(broken).toEqual([])
})

test('so do the goods and banners of the home page, which stays open as long as the app', async ({ app, page }) => {
  const missing = app.top.getByText('图片加载失败')
  const banner = app.top.getByRole('button', { name: '精选活动1' }).locator('img').last()
  await page.route(/img\.voltara\.example/, route => route.abort())
  await app.open()
  await expect(missing).not.toHaveCount(0)
  await expect(banner).toHaveAttribute('src', /home-banner\.webp$/)

  await page.unrouteAll()
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await expect(missing).toHaveCount(0)
  await expect(banner).toHaveAttribute('src', /home-save\.webp$/)
})

test('small controls take a whole finger', async ({ app, page }) => {
  await page.setViewportSize({ width: 360, height: 844 })
  async function expectReach(control: Locator) {
    await expect.poll(() => isHit(control, { width: 44, height: 44 }), `${control}`).toBe(true)
  }
  await app.open(LOGIN)
  await expectReach(app.top.getByRole('tab', { name: '验证码登录' }))
  await app.open(SEARCH)
  await expectReach(app.top.getByRole('searchbox'))
  await app.open(CART)
  await button(app.top, '去登录').click()
  await expectReach(app.top.locator('label', { hasText: '我拒绝遵守' }))

  await app.signIn()
  await app.open(CART)
  await expectReach(app.top.getByRole('textbox', { name: '数量' }).first())
  await expectReach(app.top.getByRole('checkbox').first())
})

test('with text at 200 % narrow places keep their words and figures whole', async ({ app, page }) => {
  await doubleTextSize(page)
  await app.signIn()
  await app.open()
  for (const [address, name] of [
    ['/pages/index/page?id=501', '立即领取'],
    ['/pages/active/privilege/index', '搜特权'],
    ['/pages/activity/compute-transfer', '确认传输'],
    ['/pages/quantum/index', /^燃烧加速/],
  ] as const) {
    await app.go(address)
    await expect(page).toHaveURL(address)
    await expect(button(app.top, name).first()).toBeVisible()
    expect(await cutControls(app.top), address).toEqual([])
  }

  await app.go('/pages/activity/asset-report')
  const figure = app.top.getByRole('region', { name: '本周支出' }).getByText(/^\d+\.\d\d$/)
  const lines = await figure.evaluate(element => {
    const range = document.createRange()
    range.selectNodeContents(element)
    return range.getClientRects().length
  })
  expect(lines).toBe(1)
})

test('with text at 200 % a visitor signs in and buys, and no button or tab is cut', async ({ app, backend, page }) => {
  async function press(scope: Locator, name: string | RegExp) {
    await expect(button(scope, name)).toBeEnabled()
    expect(await cutControls(app.top)).toEqual([])
    await button(scope, name).click()
  }
  await doubleTextSize(page)
  await app.open(LOGIN)
  await field(app.top, '手机号').fill('13800138000')
  await app.top.getByRole('tab', { name: '验证码登录' }).click()
  await app.top.getByRole('checkbox').check()
  await press(app.top, '获取验证码')
  await dragCaptcha(page, backend)
  await expect(app.toast).toHaveText('发送成功')
  await field(app.top, '验证码').fill('123456')
  await press(app.top, '登录')
  await expect(app.toast).toHaveText('登录成功')

  await app.open(CART)
  await app.top.getByRole('checkbox').first().click()
  await press(app.top, /去结算/)
  await expect(button(app.top, '提交订单')).toBeVisible()

  await app.open('/pages/goods/index?id=1001')
  await press(app.top, '立即购买')
  await press(app.top.getByRole('dialog', { name: '选择规格' }), '立即购买')
  await press(app.top, '提交订单')
  await app.top.getByRole('radio', { name: /^余额支付/ }).click()
  await press(app.top, '立即支付')
  await press(app.dialog, '确定')
  await press(app.top, '查看订单')
  await expect(app.top.getByRole('article').first()).toBeVisible()
  expect(await cutControls(app.top)).toEqual([])
})
