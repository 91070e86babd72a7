import type { Page } from '@playwright/test'
import { pickFromGallery } from './support/gallery'
import { signInByPassword } from './support/login-page'
import { button } from './support/mall'
import { expect, test } from './support/test'

test('the host is configured at start, and again when the line changes', async ({ app, backend, phone }) => {
  await app.open()
  await expect
    .poll(() => phone.calls('host.configure'))
    .toMatchObject([
      {
        apiBaseUrl: 'https://api.voltara.example/app-api',
        websocketUrl: 'wss://api.voltara.example/infra/ws',
        tenantId: 1,
      },
    ])

  await backend.setHostOnline('api.voltara.example', false)
  await phone.leaveAndReturn()
  await expect.poll(() => phone.get('hostConfig')).toMatchObject({ apiBaseUrl: 'https://api2.voltara.example/app-api' })
})

test("the host's session signs the user in, and once it has ended it stays ended", async ({
  app,
  backend,
  phone,
  page,
}) => {
  const { accessToken, refreshToken } = await backend.openSession()
  await phone.set('session', { token: accessToken, refreshToken })
  await app.open()
  await expect.poll(() => app.getStorage('userInfo')).toMatchObject({ id: 10001 })

  await backend.expireTokens(true)
  await page.reload()
  await expect.poll(() => phone.get('session')).toBeNull()
  const asked = (await phone.calls('auth.getSession')).length
  await phone.leaveAndReturn()
  await expect.poll(async () => (await phone.calls('auth.getSession')).length).toBeGreaterThan(asked)
  expect(await app.getStorage('token')).toBeNull()
})

test("a visitor's 401 spares the host's session, which then fills the page", async ({ app, backend, phone, page }) => {
  const { accessToken, refreshToken } = await backend.openSession()
  await phone.set('session', { token: accessToken, refreshToken })
  const popup = app.top.getByRole('dialog', { name: '短信登录' })
  // The start-up, and with it the takeover, waits until the page has met its 401.
  await page.route(/diy-template/, route => popup.waitFor().then(() => route.continue()))
  await app.open('/pages/user/address/list')

  await expect(app.top).toContainText('林知夏')
  await expect(popup).toBeHidden()
  expect(await phone.calls('auth.clearSession')).toEqual([])
})

test('two tabs whose token expires together both stay signed in', async ({ app, backend, context, page }) => {
  const REFRESH = '/member/auth/refresh-token'
  await app.signIn()
  await app.open()
  const other = await context.newPage()
  await backend.expireTokens()
  // The refresh token is good for one use: a second tab that sent it too would be refused before the first has heard.
  await backend.fail(REFRESH, { delayMs: 2000 })
  await Promise.all([page, other].map(tab => tab.goto('/pages/user/address/list')))

  for (const tab of [page, other]) await expect(tab.getByText('林知夏').first()).toBeVisible()
  expect(await app.getStorage('token')).not.toBeNull()
})

const errands: [place: string, address: string, run: (page: Page) => Promise<void>, shown: string][] = [
  ['on 作品', '/pages/ai-works/index', page => page.getByRole('button', { name: '视频' }).first().click(), '已完成'],
  [
    'in the assistant',
    '/pages/ai/index',
    async page => {
      await page.getByRole('textbox', { name: '消息' }).fill('你好')
      await page.getByRole('button', { name: '发送消息' }).click()
    },
    '今天想从哪件事开始？',
  ],
  [
    'before an upload',
    '/pages/ai-create/index?feature=digitalHumanVideo&capabilityCode=digital-human-dialogue',
    async page => {
      await page.getByRole('button', { name: /添加图片/ }).click()
      await pickFromGallery(page, '苹果')
    },
    '对应第1张图片',
  ],
]

for (const [place, address, run, shown] of errands) {
  test(`nobody notices a token that runs out ${place}`, async ({ app, backend, page }) => {
    await app.signIn()
    await app.open(address)
    // Otherwise a call of the start might renew the token before the errand needs it.
    await page.waitForLoadState('networkidle')
    await backend.expireTokens()
    await run(page)
    await expect.poll(() => backend.calls('/member/auth/refresh-token')).toHaveLength(1)
    await expect(app.top).toContainText(shown)
    expect(await app.toast.count()).toBe(0)
  })
}

test("a tab left open on one member's cash-out takes nothing from the next", async ({
  app,
  backend,
  context,
  page,
}) => {
  const WITHDRAWALS = '/trade/brokerage-withdraw/create'
  await app.signIn()
  await app.open('/pages/user/wallet/withdraw')
  await app.top.getByLabel('提现金额').fill('20')
  await app.top.getByLabel('收款姓名').fill('林知夏')
  await app.top.getByLabel('支付宝账号').fill('lin@mail.example')

  const other = await context.newPage()
  const otherTop = other.locator('.page:not([inert])')
  await other.goto('/pages/public/setting')
  await button(otherTop, '退出登录').click()
  await button(other.getByRole('alertdialog'), '确定').click()
  await expect(other).toHaveURL('/pages/index/user')
  await expect(app.top).not.toContainText('1,286.40')
  await other.goto('/pages/index/login')
  await signInByPassword(otherTop, '13800000005')
  await expect(other).not.toHaveURL(/login/)

  await expect(app.top.getByLabel('提现金额')).toHaveValue('')
  await expect(app.top.getByLabel('支付宝账号')).not.toHaveValue('lin@mail.example')
  await button(app.top, '确认提现').click()
  expect(await backend.calls(WITHDRAWALS)).toEqual([])
  await expect(page).toHaveURL('/pages/user/wallet/withdraw')
})
