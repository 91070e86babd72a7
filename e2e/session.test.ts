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
