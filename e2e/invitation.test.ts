import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { dragCaptcha } from './support/captcha'
import { expect, test } from './support/test'

const INVITE = '/pages/public/invite'

const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name })
const field = (scope: Locator, name: string) => scope.getByRole('textbox', { name })

test('a registered number is led to the login, and a new one registers without a code', async ({
  app,
  backend,
  page,
}) => {
  await app.open()
  await button(app.top, '快递').click()
  await app.top.getByText('立即注册').click()
  await expect(page).toHaveURL(new RegExp(INVITE))
  await expect(app.top).toContainText(/Android 3\.1\.0.*1\.20 MB · 更新于 2026-09-08 10:30.*iOS 版本 3\.0\.5/)
  await expectAccessible(page)

  async function askForCode(mobile: string) {
    await field(app.top, '手机号').fill(mobile)
    await button(app.top, '获取验证码').click()
    await dragCaptcha(page, backend)
  }
  await app.top.getByRole('checkbox').click()
  await askForCode('13800138000')
  await expect(app.toast).toHaveText('该手机号已注册，请先登录')
  await expect(button(app.top, '立即登录 · 查看邀请权益')).toBeVisible()

  await button(app.top, '去注册').click()
  await askForCode('13912345678')
  await expect(button(app.top, /^\d+s$/)).toBeDisabled()
  await field(app.top, '验证码').fill('123456')
  await button(app.top, '立即注册').click()
  await expect(app.dialog).toContainText('当前没有填写邀请码，是否继续注册？')
  await button(app.dialog, '继续注册').click()
  await expect(page).toHaveURL('/pages/index/index')
  expect(await app.getStorage('token')).toBeTruthy()
})

test('a member’s own link shows them as the inviter', async ({ app, page }) => {
  await app.signIn()
  await app.open('/pages/public/register-success?mobile=13800138000&status=registered')
  await expect(app.top).toContainText(/登录成功.*138\*\*\*\*8000/)
  const link = await app.top.getByText(/^https:.*inviteCode=/).innerText()
  await expectAccessible(page)
  await app.open(link.replace('https://h5.voltara.example', ''))
  await expect(app.top).toContainText(/林知夏.*UID：10001/)
})

test.describe('in WeChat’s browser', () => {
  test.use({ userAgent: 'Mozilla/5.0 (iPhone) MicroMessenger/8.0' })

  test('the Android button points to the menu, and offers the link', async ({ app }) => {
    await app.open(INVITE)
    await button(app.top, 'Android 下载').click()
    const guide = app.top.getByRole('dialog', { name: '请在普通浏览器中打开' })
    await expect(button(guide, '复制下载链接')).toBeVisible()
    await button(guide, '我知道了').click()
    await expect(guide).toBeHidden()
  })
})

test('a WeChat ticket is bound to a new number; without one the login page follows', async ({ app, backend, page }) => {
  await app.open('/pages/public/wechat-bind')
  await expect(app.toast).toHaveText('微信授权已失效，请重新授权')
  await expect(page).toHaveURL('/pages/index/login')

  const prepared = await page.request.post('/__hosts/api.voltara.example/app-api/member/auth/wechat/prepare', {
    data: { type: 31, code: 'newcomer.1', state: '' },
  })
  const { bindTicket } = (await prepared.json()).data
  await app.open(`/pages/public/wechat-bind?mobile=13912345678&bindTicket=${bindTicket}`)
  await expect(page, 'somebody else’s ticket').toHaveURL('/pages/index/login')
  await app.setStorage('wechat-authorization', { purpose: 'login', state: 'mine', begunAt: Date.now() })
  await app.open(`/pages/public/wechat-bind?mobile=13912345678&bindTicket=${bindTicket}`)
  await app.top.getByRole('checkbox').click()
  await button(app.top, '下一步').click()
  await expect(app.top).toContainText('该手机号将注册新账号')
  await button(app.top, '获取验证码').click()
  await dragCaptcha(page, backend)
  await expect(app.toast).toHaveText('发送成功')
  await field(app.top, '验证码').fill('123456')
  await field(app.top, '邀请码').fill('A')
  await button(app.top, '确认绑定并登录').click()
  await expect(app.toast).toHaveText('邀请码长度应为 2-8 位')
  await field(app.top, '邀请码').clear()
  await button(app.top, '确认绑定并登录').click()
  await expect(page).toHaveURL('/pages/index/index')
  expect(await app.getStorage('token')).toBeTruthy()
})
