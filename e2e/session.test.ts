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
