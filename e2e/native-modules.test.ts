import { expect, test } from './support/test'

test.beforeEach(({ app }) => app.signIn())

test('a module opens after the host is configured and has the session', async ({ page, app, phone }) => {
  await page.clock.install()
  await phone.script('host.configure', { delayMs: 4000 })
  await app.open('/workbench/host')
  await expect.poll(() => phone.calls('host.configure')).not.toEqual([])
  await app.go('module:game')
  await page.clock.runFor(4000)

  await expect(page.getByRole('dialog', { name: '原生模块 game' })).toContainText('已登录')
  const names = await page.evaluate(() => window.simulatedPhone.calls.map(call => call.name))
  expect(names.filter(name => /setSession|module\.open/.test(name))).toEqual(['auth.setSession', 'module.open'])
})

for (const [event, reaction, text] of [
  ['host.configure', { answer: { ok: false } }, '宿主运行配置失败，请重试'],
  ['host.configure', { silent: true }, '宿主运行配置失败，请重试'],
  ['auth.setSession', { answer: { ok: false } }, '登录状态同步失败，请重试'],
] as const) {
  test(`no module after ${event} meets ${JSON.stringify(reaction)}, until a retry`, async ({ page, app, phone }) => {
    await phone.script(event, reaction)
    await app.open('/workbench/host')
    await expect.poll(() => phone.calls('host.configure')).not.toEqual([])
    if (event === 'host.configure') await phone.script(event, null)
    await Promise.all([expect(app.toast).toHaveText(text), app.go('module:game')])
    expect(await phone.calls('module.open')).toEqual([])

    await phone.script(event, null)
    await app.go('module:game')
    await expect(page.getByRole('dialog', { name: '原生模块 game' })).toBeVisible()
  })
}

test('a plain browser says that modules need the app', async ({ app, phone }) => {
  await phone.set('plainBrowser', true)
  await app.open('/workbench/host')
  await app.go('module:game')
  await expect(app.toast).toHaveText('该功能仅支持Voltara App')
})

test('a web view that does not open within 25 s is cancelled once', async ({ page, app, phone }) => {
  await page.clock.install()
  await phone.script('webview.openCommunicating', { answer: { ok: true }, delayMs: 90_000 })
  await app.open('/workbench/host')
  await expect.poll(() => phone.calls('host.configure')).not.toEqual([])
  await app.top.getByRole('button', { name: 'web view' }).click()
  await expect.poll(() => phone.calls('webview.openCommunicating')).toEqual([{ entryCode: 'GAME', sceneCode: 'HOME' }])

  await page.clock.fastForward(25_000)
  await expect(app.top.getByRole('log')).toContainText('网页通信启动超时（OPEN_TIMEOUT），请重试')
  await page.clock.fastForward(90_000)
  expect(await phone.calls('webview.cancelOpen')).toEqual([{}])
})

test('a face check runs through the Android bridge', async ({ page, app }) => {
  await app.open('/workbench/host')
  await app.top.getByRole('button', { name: 'face check' }).click()
  await page.getByRole('button', { name: '完成核验' }).click()
  await expect(app.top.getByRole('log')).toContainText('"sdkCode":1000')
})
