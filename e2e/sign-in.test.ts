import type { Locator, Route } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { dragCaptcha } from './support/captcha'
import { pickFromGallery } from './support/gallery'
import { signInByPassword } from './support/login-page'
import { expect, test } from './support/test'

const MOBILE = '13800138000'
const SEND_SMS = '/member/auth/v2/send-sms-code'
const CART = '/pages/index/cart'
const LOGIN = '/pages/index/login'

const button = (within: Locator, name: string) => within.getByRole('button', { name, exact: true })
const field = (within: Locator, name: string) => within.getByLabel(name, { exact: true })
const popup = (top: Locator, name: string) => top.getByRole('dialog', { name })

test('a visitor signs in from the cart by SMS, and is still signed in after a restart', async ({
  app,
  backend,
  page,
}) => {
  await app.open(CART)
  await expect(app.top.getByText('登录后查看购物车')).toBeVisible()
  await button(app.top, '去登录').click()
  const sheet = popup(app.top, '短信登录')

  await button(sheet, '登录').click()
  await expect(sheet.getByRole('alert')).toHaveText(['请输入手机号', '请输入验证码'])
  await expect(app.toast).toBeHidden()

  await field(sheet, '手机号').fill(MOBILE)
  await field(sheet, '验证码').fill('123456')
  await button(sheet, '登录').click()
  await expect(app.toast).toHaveText('请选择是否同意协议')
  await sheet.getByRole('radio', { name: '我拒绝遵守' }).check()
  await button(sheet, '登录').click()
  await expect(app.toast).toHaveText('您已拒绝协议，无法继续登录')
  await button(sheet, '获取验证码').click()
  await expect(app.toast).toHaveText('您已拒绝协议，无法发送验证码')
  await expectAccessible(page)

  await sheet.getByRole('radio', { name: '我已阅读并同意' }).check()
  await button(sheet, '获取验证码').click()
  const picture = popup(app.top, '安全验证').getByAltText('带缺口的拼图')
  const firstPicture = await picture.getAttribute('src')
  await dragCaptcha(page, backend, -40)
  await expect(app.toast).toHaveText('验证未通过，请重试')
  await expect(picture).not.toHaveAttribute('src', firstPicture ?? '')
  await dragCaptcha(page, backend)
  await expect(app.toast).toHaveText('发送成功')
  await expect(sheet.getByRole('button', { name: /^\d+s$/ })).toBeDisabled()

  await button(sheet, '登录').click()
  await expect(app.toast).toHaveText('登录成功')
  await expect(sheet).toBeHidden()
  await expect(app.top.getByText(/共\d+件商品/)).toBeVisible()
  await expect.poll(() => app.getStorage('userInfo')).toMatchObject({ id: 10001 })

  await app.reload()
  await expect(app.top.getByText(/共\d+件商品/)).toBeVisible()
  await expect(page).toHaveURL(CART)
})

for (const [from, landing] of [
  ['/pages/benefit/detail?skuId=5&id=9&x=1', '/pages/benefit/detail?id=9&skuId=5'],
  ['/pages/benefit/detail?id=9&id=10', '/pages/index/index'],
] as const) {
  test(`the login page opened from ${from} leads to ${landing}`, async ({ app, page }) => {
    await app.open(`${LOGIN}?from=${encodeURIComponent(from)}`)
    await signInByPassword(app.top)
    await expect(page).toHaveURL(landing)
  })
}

test('a login that the AI studio has asked for leads back there', async ({ app, page }) => {
  const studio = '/pages/ai-create/index?feature=video'
  await app.open(`/pages/login/index?Rurl=${encodeURIComponent(studio)}`)
  await signInByPassword(app.top)
  await expect(page).toHaveURL(studio)
})

test('a forgotten password is reset from the login page, and the new one works', async ({ app, backend, page }) => {
  await app.open(LOGIN)
  await expectAccessible(page)
  await button(app.top, '忘记密码?').click()
  const reset = popup(app.top, '重置密码')
  await field(reset, '手机号').fill(MOBILE)
  await button(reset, '获取验证码').click()
  await dragCaptcha(page, backend)
  await expect(app.toast).toHaveText('发送成功')
  await field(reset, '验证码').fill('654321')
  await field(reset, '密码').fill('abcdef')
  await expect(reset.getByRole('alert')).toHaveText('需包含字母和数字,长度在6-12之间')
  await field(reset, '密码').fill('abc123')
  await button(reset, '确认').click()
  await expect(app.toast).toHaveText('验证码不正确')
  await field(reset, '验证码').fill('123456')
  await button(reset, '确认').click()
  await expect(app.toast).toHaveText('修改成功')

  const signIn = popup(app.top, '账号登录')
  await expect(field(signIn, '账号')).toBeEmpty()
  await expect(field(signIn, '密码')).toBeEmpty()
  await field(signIn, '账号').fill(MOBILE)
  await field(signIn, '密码').fill('abc123')
  await signIn.getByRole('radio', { name: '我已阅读并同意' }).check()
  await field(signIn, '密码').press('Enter')
  await expect(app.toast).toHaveText('登录成功')
  await expect(page).toHaveURL('/pages/index/index')
})

test('a captcha ends with its page, even when its right answer is on the way', async ({ app, backend, page }) => {
  await app.open(LOGIN)
  await app.top.getByRole('tab', { name: '验证码登录' }).click()
  await field(app.top, '手机号').fill(MOBILE)
  await app.top.getByRole('checkbox').check()
  await button(app.top, '获取验证码').click()

  const heldCheck = new Promise<Route>(hold => page.route('**/captcha/check', hold))
  await dragCaptcha(page, backend)
  await app.go('/pages/public/richtext?type=about-us')
  await expect(app.top.getByText('运营主体')).toBeVisible()
  const checked = page.waitForResponse('**/captcha/check')
  await (await heldCheck).continue()
  await checked
  await expect(page.getByRole('dialog', { name: '安全验证' })).toBeHidden()

  await page.goBack()
  await button(app.top, '获取验证码').click()
  await expect(popup(app.top, '安全验证').getByRole('slider')).toBeEnabled()
  expect(await backend.calls(SEND_SMS)).toEqual([])
})

test('a failed SMS starts no wait, and a number without an account goes on to registration', async ({
  app,
  backend,
  page,
}) => {
  await app.setStorage('inviteH5Code', 'LZX8000')
  await app.open(LOGIN)
  await app.top.getByRole('tab', { name: '验证码登录' }).click()
  await field(app.top, '手机号').fill('13900000000')
  await button(app.top, '获取验证码').click()
  await expect(app.toast).toHaveText('请先阅读并同意用户协议和隐私政策')

  await app.top.getByRole('checkbox').check()
  await backend.fail(SEND_SMS)
  await button(app.top, '获取验证码').click()
  await dragCaptcha(page, backend)
  await expect(app.toast).toHaveText('验证码发送失败，请稍后重试')
  await expect(button(app.top, '获取验证码')).toBeEnabled()

  await field(app.top, '验证码').fill('123456')
  await button(app.top, '登录').click()
  await expect(page).toHaveURL('/pages/public/invite?mobile=13900000000&inviteCode=LZX8000')
})

test('the back key on a lone login page returns to the cart it came from', async ({ app, page, phone }) => {
  await app.open(`${LOGIN}?loginFrom=cart`)
  await phone.pressBackKey()
  await expect(page).toHaveURL(CART)
})

test('the agreement outlasts a look at a policy, and WeChat signs in with it', async ({ app, page, phone }) => {
  await app.open(CART)
  await button(app.top, '去登录').click()
  await expect(button(app.top, '微信登录')).toBeVisible()
  await expect(button(app.top, '通过 Apple 登录')).toBeHidden()
  await button(app.top, '微信登录').click()
  await expect(app.toast).toHaveText('请选择是否同意协议')
  expect(await phone.calls('login')).toEqual([])

  await app.top.getByRole('radio', { name: '我已阅读并同意' }).check()
  await app.top.getByRole('link', { name: '《隐私政策》' }).last().click()
  await expect(app.top.getByRole('heading', { name: 'Voltara隐私政策' })).toBeVisible()
  await page.goBack()
  await button(app.top, '去登录').click()
  await button(app.top, '微信登录').click()
  await page.getByRole('button', { name: '以 林知夏 继续' }).click()
  await expect(app.top.getByText(/共\d+件商品/)).toBeVisible()
  await expect(popup(app.top, '短信登录')).toBeHidden()
})

test('who comes back from WeChat without a word from it can tap its button again', async ({ app, page, phone }) => {
  await phone.script('login', { silent: true, times: 1 })
  await app.open(CART)
  await button(app.top, '去登录').click()
  await app.top.getByRole('radio', { name: '我已阅读并同意' }).check()
  await button(app.top, '微信登录').click()
  await expect.poll(() => phone.calls('login')).toHaveLength(1)
  await phone.leaveAndReturn()
  const account = page.getByRole('button', { name: '以 林知夏 继续' })
  await expect(async () => {
    await button(app.top, '微信登录').click({ timeout: 500 })
    await expect(account).toBeVisible({ timeout: 500 })
  }).toPass()
  await account.click()
  await expect(app.top.getByText(/共\d+件商品/)).toBeVisible()
})

test('the agreement comes into view when it is missed above an open keyboard', async ({ app, page }) => {
  await app.open(CART)
  await button(app.top, '去登录').click()
  await page.setViewportSize({ width: 390, height: 380 })
  const refusal = app.top.getByRole('radio', { name: '我拒绝遵守' })
  await field(app.top, '手机号').fill(MOBILE)
  await expect(refusal).not.toBeInViewport()
  await button(app.top, '获取验证码').click()
  await expect(refusal).toBeInViewport()
})

test('an iPhone without WeChat offers Apple alone', async ({ app, page, phone }) => {
  await phone.set('os', 'ios')
  await phone.set('installedApps', [])
  await app.open(CART)
  await button(app.top, '去登录').click()
  await app.top.getByRole('radio', { name: '我已阅读并同意' }).check()
  await expect(button(app.top, '微信登录')).toBeHidden()
  await button(app.top, '通过 Apple 登录').click()
  await page.getByRole('button', { name: '以 林知夏 继续' }).click()
  await expect(app.top.getByText(/共\d+件商品/)).toBeVisible()
})

test('a member changes their number, then their password with a code sent to the new one', async ({
  app,
  backend,
  page,
}) => {
  /** A wrong one first, which leaves the popup open. */
  async function enterCode() {
    await field(app.top, '验证码').fill('654321')
    await button(app.top, '确认').click()
    await expect(app.toast).toHaveText('验证码不正确')
    await field(app.top, '验证码').fill('123456')
    await button(app.top, '确认').click()
  }
  await app.signIn()
  await app.open('/workbench/account')
  await button(app.top, 'changeMobile').click()
  await expect(app.top.getByRole('heading', { name: '更换手机号' })).toBeVisible()
  await field(app.top, '手机号').fill('13900000000')
  await button(app.top, '获取验证码').click()
  await dragCaptcha(page, backend)
  await expect(app.toast).toHaveText('发送成功')
  await enterCode()
  await expect(app.top.getByText('林知夏 13900000000')).toBeVisible()

  await button(app.top, 'changePassword').click()
  await button(app.top, '获取验证码').click()
  await dragCaptcha(page, backend)
  await expect(app.toast).toHaveText('发送成功')
  await field(app.top, '密码').fill('abc123')
  await enterCode()
  await expect(app.toast).toHaveText('修改成功')
  await expect(popup(app.top, '修改密码')).toBeHidden()
})

test('a member completes their nickname and avatar', async ({ app, page }) => {
  await app.signIn()
  await app.open('/workbench/account')
  await expect(app.top.getByText(`林知夏 ${MOBILE}`)).toBeVisible()
  await button(app.top, 'mpAuthorization').click()
  await field(app.top, '昵称').clear()
  await button(app.top, '确认授权').click()
  await expect(app.toast).toHaveText('请输入昵称')
  await field(app.top, '昵称').fill('夏夏')
  await button(app.top, '选择头像').click()
  await pickFromGallery(page, '花束')
  await expect(app.top.getByAltText('查看个人资料')).toHaveAttribute('src', /\/uploads\//)
  await button(app.top, '确认授权').click()
  await expect(app.top.getByText(`夏夏 ${MOBILE}`)).toBeVisible()
  expect(await app.getStorage('userInfo')).toMatchObject({ avatar: expect.stringContaining('/uploads/') })
})
