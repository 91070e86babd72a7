import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const GOODS_PAGE = '/pages/goods/index?id=1004'
const USER_CENTER_PAGE = '/pages/index/user'

const button = (within: Pick<Locator, 'getByRole'>, name: string) => within.getByRole('button', { name, exact: true })
const tap = (within: Pick<Locator, 'getByRole'>, name: string) => button(within, name).click()
const agree = (top: Locator) => top.getByRole('radio', { name: '我已阅读并同意遵守' }).check()

test.use({ permissions: ['clipboard-read', 'clipboard-write'] })

for (const [platform, terminal, entries, ways] of [
  ['App', '31', '2', ['微信登录']],
  ['H5', '20', '4', []],
  ['WechatOfficialAccount', '20', '4', ['微信登录']],
  ['WechatMiniProgram', '10', '3', ['快捷登录', '微信登录']],
  ['alipayMiniProgram', '0', '3', ['支付宝登录']],
] as const) {
  test(`${platform} names itself to the backend, and offers its own ways to sign in`, async ({
    app,
    backend,
    phone,
  }) => {
    await phone.set('platform', platform)
    await app.open(USER_CENTER_PAGE)
    await app.top.getByText('去登录').click()
    await expect(app.top.getByRole('radio', { name: '我拒绝遵守' })).toBeVisible()
    const offered = app.top.getByRole('button', { name: /^(快捷|微信|支付宝|通过 Apple )登录$/ })
    await expect(offered).toHaveCount(ways.length)
    for (const way of ways) await expect(button(app.top, way)).toBeVisible()
    await expect
      .poll(async () => (await backend.calls('/app/entry-configs'))[0])
      .toMatchObject({ headers: { terminal }, query: { platform: entries } })
  })
}

test('a real host that loads the preview is left alone by the simulated phone', async ({ page }) => {
  await page.addInitScript(() => Object.assign(window, { MrwDirectBridge: {} }))
  await page.goto('/')
  expect(await page.evaluate(() => ['simulatedPhone', 'VoltaraRuntime'].filter(name => name in window))).toEqual([])
})

test.describe('in a plain browser', () => {
  test.beforeEach(({ phone }) => phone.set('platform', 'H5'))

  test('no tap is dead: sharing copies the link, and customer service opens its page', async ({ app, page }) => {
    await page.addInitScript(() => Reflect.deleteProperty(Navigator.prototype, 'share'))
    await app.open(`/#${GOODS_PAGE}`)
    await expect(page).toHaveURL(GOODS_PAGE)
    await tap(app.top, '分享')
    await tap(app.top, '微信好友')
    await expect(app.toast).toHaveText('链接已复制，请粘贴给微信好友')
    expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(
      'https://h5.voltara.example?spm=0.2.1004.1.1',
    )

    const opening = page.context().waitForEvent('request', request => request.isNavigationRequest())
    await tap(app.top, '客服')
    expect((await opening).url()).toMatch(/wecom\.voltara\.example\/kfid\/voltara-mall$/)
  })

  test('a poster is a download', async ({ app, page }) => {
    await app.signIn()
    await app.open(GOODS_PAGE)
    await tap(app.top, '分享')
    await tap(app.top, '生成海报')
    const downloading = page.waitForEvent('download')
    await tap(app.top, '长按图片保存')
    expect(await (await downloading).failure()).toBeNull()
  })
})

test.describe("in WeChat's browser", () => {
  test.beforeEach(({ phone }) => phone.set('platform', 'WechatOfficialAccount'))

  test("a visitor signs in on WeChat's page, and comes back to where they were", async ({ app, page }) => {
    await app.open(USER_CENTER_PAGE)
    await app.top.getByText('去登录').click()
    await agree(app.top)
    await tap(app.top, '微信登录')
    await page.getByRole('link', { name: '以 林知夏 继续' }).click()
    await expect(app.top.getByText('138 **** 8000')).toBeVisible()
  })

  test('a friend who came by a shared link can sign in from the home page', async ({ app, backend, page }) => {
    await app.open('/?spm=10001.2.1004.4.1')
    await expect(page).toHaveURL(GOODS_PAGE)
    await page.goBack()
    await tap(app.top, 'AI助手')
    await agree(app.top)
    await tap(app.top, '微信登录')
    await page.getByRole('link', { name: '以 林知夏 继续' }).click()
    await expect.poll(() => backend.calls('/member/auth/social-login')).toHaveLength(1)
  })

  test('a code that this browser has not asked for signs nobody in', async ({ app, backend, page }) => {
    await app.setStorage('wechat-authorization', { purpose: 'login', state: 'mine', begunAt: Date.now() })
    await app.open(`${USER_CENTER_PAGE}?code=lin.1&state=theirs`)
    await page.waitForLoadState('networkidle')
    expect(await backend.calls('/member/auth/social-login')).toEqual([])
  })
})

test.describe('in the WeChat mini program', () => {
  test.beforeEach(({ phone }) => phone.set('platform', 'WechatMiniProgram'))

  test('a granted phone number signs in, and another takes its place', async ({ app, page }) => {
    await app.open('/workbench/account')
    await tap(app.top, 'smsLogin')
    await expect(button(app.top, '快捷登录')).toBeVisible()
    await expectAccessible(page)
    await tap(app.top, '快捷登录')
    await tap(page, '不允许')
    await expect(app.toast).toHaveText('快捷登录失败')
    await tap(app.top, '快捷登录')
    await tap(page, '138****8000')
    await expect(app.top.getByText('林知夏 13800138000')).toBeVisible()

    await tap(app.top, 'changeMobile')
    await tap(app.top, '手机号快捷登录')
    await tap(page, '139****0077')
    await expect(app.top.getByText('林知夏 13900000077')).toBeVisible()

    await tap(app.top, 'mpAuthorization')
    await tap(app.top, '选择头像')
    await tap(page, '用微信头像')
    await expect(app.top.getByAltText('查看个人资料')).not.toHaveAttribute('src', /member-lin/)
  })

  test('a poster is saved once the album is allowed, if need be in the settings', async ({ app, page, phone }) => {
    await app.signIn()
    await app.open(GOODS_PAGE)
    await tap(app.top, '分享')
    await tap(app.top, '生成海报')
    await tap(app.top, '保存图片')
    await tap(page, '拒绝')
    await expect(app.dialog).toContainText('需要相册权限')
    await tap(app.dialog, '取消')
    await expect(app.toast).toHaveText('未获得相册权限，未保存图片')

    await tap(app.top, '保存图片')
    await tap(app.dialog, '去设置')
    await tap(page, '允许')
    await expect(app.toast).toHaveText('保存成功')
    expect(await phone.get('album')).toHaveLength(1)

    await tap(app.top, '分享')
    await tap(app.top, '微信好友')
    expect(await phone.calls('share')).toMatchObject([{ path: 'pages/index/index?spm=10001.2.1004.3.1' }])
  })

  test("a new version is the container's, and no package is looked for", async ({ app, page, phone }) => {
    await phone.set('miniProgramUpdate', true)
    await app.open()
    await expect(app.dialog).toContainText('新版本已经准备好，是否重启应用？')
    expect(await phone.calls('setWindow')).toContainEqual(expect.objectContaining({ backgroundColorTop: '#0A1E79' }))
    const restart = page.waitForEvent('load')
    await app.dialog.getByRole('button').last().click()
    await restart
    await app.top.waitFor()
    await app.go('/pages/public/setting')
    await app.top.getByRole('button', { name: '检查更新' }).click()
    await expect(app.top.getByText('当前平台无需更新')).toBeVisible()
  })
})

test('in the Alipay mini program the popup opens on the account screen, and Alipay signs in', async ({
  app,
  page,
  phone,
}) => {
  await phone.set('platform', 'alipayMiniProgram')
  await app.open(USER_CENTER_PAGE)
  await app.top.getByText('去登录').click()
  await expect(app.top.getByRole('dialog', { name: '账号登录' })).toBeVisible()
  await agree(app.top)
  await tap(app.top, '支付宝登录')
  await tap(page, '以 林知夏 继续')
  await expect(app.top.getByText('138 **** 8000')).toBeVisible()
  await expect(app.top.getByRole('dialog')).toHaveCount(0)
  expect(await phone.calls('login')).toEqual([{ provider: 'alipay', scopes: 'auth_user' }])
})
