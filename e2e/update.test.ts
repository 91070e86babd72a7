import type { Route } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const FOLDER = '/app-updates/ksv-elec/android'
const SETTINGS = '/pages/public/setting'
const STATE_KEY = 'mrw_update_center_state_v1'

test('a mandatory main package: refused while its hash is wrong, fetched once, running after a restart', async ({
  page,
  app,
  backend,
  phone,
}) => {
  const file = `${FOLDER}/main-510.wgt`
  const downloads = async () => (await backend.calls(file)).length
  const check = app.top.getByRole('button', { name: '检查更新' })
  const dialog = app.top.getByRole('dialog', { name: '资源更新' })

  // With the date standing still, no page show starts a check of its own, however slow the machine is.
  await page.clock.setFixedTime(Date.now())
  await backend.control('offerUpdate', { name: 'main', mode: 'FORCE', wrongHash: true })
  await app.open()
  await expect.poll(() => app.getStorage(STATE_KEY)).toMatchObject({ running: false, items: [{ status: 'failed' }] })
  await expect(page).toHaveURL('/pages/index/index')

  await app.go(SETTINGS)
  await expect(check).toContainText('有新版本，建议更新')
  await check.click()
  await expect(dialog).toContainText('更新包完整性校验失败')
  await expect.poll(downloads).toBeGreaterThan(2)
  await expect(async () => {
    await phone.pressBackKey()
    await expect(app.toast).toHaveText('本次更新完成后才能继续使用', { timeout: 1000 })
  }).toPass()
  await dialog.getByRole('button', { name: '关闭更新弹窗' }).click()
  await expect(check).toBeVisible()
  await expect.poll(() => app.getStorage(STATE_KEY)).toMatchObject({ running: false })
  expect(await phone.calls('installResourcePackage')).toEqual([])

  const failedDownloads = await downloads()
  let openLine = () => {}
  const line = new Promise<void>(resolve => (openLine = resolve))
  await page.route(`**${file}`, route => line.then(() => route.continue()))
  await backend.control('offerUpdate', { name: 'main', mode: 'FORCE' })
  await check.click()
  await expect(dialog).toContainText('下载中')
  await phone.leaveAndReturn()
  await expect(dialog).toContainText('等待更新')
  // Both the check's background run and the page's own start come due in this time.
  await page.evaluate(() => new Promise(resolve => setTimeout(resolve, 400)))
  openLine()
  await dialog.getByRole('button', { name: '更新完成' }).click()
  await expect(app.top).toContainText('资源版本3.0.5 (509)')
  expect(await downloads()).toBe(failedDownloads + 1)
  expect(await phone.calls('removeFile')).toHaveLength(failedDownloads + 1)

  await page.reload()
  await expect(app.toast).toHaveText('已更新至 3.0.6')
  await expect(app.top).toContainText('资源版本3.0.6 (510)')
  await expect.poll(() => app.getStorage(STATE_KEY)).toMatchObject({ items: [] })
  await check.click()
  await expect(app.toast).toHaveText('当前已是最新版本')
  await expect(check).toContainText('已是最新')
})

test('a main package that is not the version it was published as is installed once, and later updates still come', async ({
  page,
  app,
  backend,
}) => {
  const downloads = async () => (await backend.calls(`${FOLDER}/main-510.wgt`)).length
  await backend.control('offerUpdate', { name: 'main', mode: 'FORCE', fields: { versionCode: 5100 } })
  await app.open(SETTINGS)
  await expect.poll(() => app.getStorage('mrw_wgt_pending_version_main')).toBe(5100)
  await backend.control('offerUpdate', { name: 'app', mode: 'FORCE' })
  await page.reload()
  await expect(app.top.getByRole('dialog', { name: '应用更新' })).toBeVisible()
  expect(await downloads()).toBe(1)

  await backend.control('offerUpdate', { name: 'main', mode: 'FORCE', fields: { versionCode: 511 } })
  await page.reload()
  await expect.poll(downloads).toBeGreaterThan(1)
})

test('a download that was cut off with the app can be taken up again without the manifest', async ({
  page,
  app,
  backend,
  phone,
}) => {
  await backend.control('offerUpdate', { name: 'module', mode: 'SUGGEST' })
  await backend.fail(`${FOLDER}/aigc-121.wgt`, { delayMs: 30_000 })
  await page.goto('/')
  await app.top.getByRole('button', { name: '全部更新' }).click()
  await expect(app.top).toContainText('下载中')
  await phone.pressBackKey()
  await expect(app.toast).toHaveText('资源更新中，请稍候')
  await expect.poll(() => backend.calls(`${FOLDER}/aigc-121.wgt`)).toHaveLength(1)

  await page.goto('/__sandbox/blank')
  await page.clock.setFixedTime(Date.now() + 11 * 60_000)
  await backend.fail(`${FOLDER}/manifest-v2.json`, { status: 0, times: 100 })
  await app.open('/pages/update/index')
  await expect(app.top).toContainText('更新在后台被中断或阶段超时，请重试')
  await app.top.getByRole('button', { name: '单独重试' }).click()
  await expect(app.top.getByRole('status')).toHaveText('已完成')
  expect(await phone.calls('module.installUpdate')).toMatchObject([{ packageKey: 'aigc', targetVersionCode: 121 }])
})

test('a new app: put off, asked for by hand, allowed at the second try and downloaded once', async ({
  page,
  app,
  backend,
  phone,
}) => {
  await backend.control('offerUpdate', { name: 'app', mode: 'SUGGEST' })
  await phone.script('installVerifiedApk', { answer: { ok: false, code: 'AUTHORIZATION_REQUIRED' }, times: 1 })
  await page.goto(SETTINGS)
  await app.top.getByRole('button', { name: '暂不更新' }).click()

  await app.top.getByRole('button', { name: '检查更新' }).click()
  await app.top.getByRole('button', { name: '全部更新' }).click()
  await expect(app.top).toContainText('请允许Voltara安装未知应用，返回后点击重试')
  await expectAccessible(page)
  await phone.leaveAndReturn()
  await app.top.getByRole('button', { name: '全部更新' }).click()
  await expect(app.top).toContainText('等待系统安装确认')
  await page.getByRole('button', { name: '安装', exact: true }).click()
  expect(await backend.calls(`${FOLDER}/voltara-520.apk`)).toHaveLength(1)

  await app.open(SETTINGS)
  await expect(app.top).toContainText('大版本（APK）3.1.0 (520)')
})

test('the back key puts an optional app off as "暂不更新" does', async ({ page, app, backend, phone }) => {
  await backend.control('offerUpdate', { name: 'app', mode: 'SUGGEST' })
  await page.goto(SETTINGS)
  await expect(app.top.getByRole('dialog', { name: '应用更新' })).toBeVisible()
  await phone.pressBackKey()
  await expect(page).toHaveURL(SETTINGS)
  expect(await app.getStorage('mrw_suggested_update_deferred_v1')).toMatchObject({ versionCode: 520 })
})

test('a mandatory app update cannot be left by the back key, however late its page comes', async ({
  page,
  app,
  backend,
  phone,
}) => {
  await backend.control('offerUpdate', { name: 'app', mode: 'FORCE' })
  const held = new Promise<Route>(hold => void page.route('**/assets/update-*.js', hold))
  await page.goto(SETTINGS)
  const code = await held
  // Long enough for a frame to have opened.
  await page.waitForTimeout(500)
  await expect(page).toHaveURL(SETTINGS)
  const check = app.top.getByRole('button', { name: '检查更新' })
  await check.click()
  await expect(check, 'no check waits for that page').toBeEnabled()
  await code.continue()
  await expect(app.top.getByRole('dialog', { name: '应用更新' })).toBeVisible()
  await phone.pressBackKey()
  await expect(app.toast).toHaveText('本次更新完成后才能继续使用')
})

test('the update page goes when its update is withdrawn', async ({ page, app, backend, phone }) => {
  await backend.control('offerUpdate', { name: 'app', mode: 'FORCE' })
  await page.goto(SETTINGS)
  await expect(app.top.getByRole('dialog', { name: '应用更新' })).toBeVisible()
  await backend.control('offerUpdate', { name: 'app', mode: 'DISABLED' })
  await phone.leaveAndReturn()
  await expect(app.top.getByRole('button', { name: '检查更新' })).toContainText('点击检查')
})

test('the settings clear the cache, and log out only when the backend agrees', async ({
  page,
  app,
  backend,
  phone,
}) => {
  await app.signIn()
  await app.setStorage('searchHistory', ['耳机'])
  await app.open(SETTINGS)
  await expectAccessible(page)

  await app.top.getByRole('button', { name: '本地缓存' }).click()
  await app.dialog.getByRole('button', { name: '立即清理' }).click()
  await expect(app.toast).toHaveText('缓存已清理')
  await expect(app.toast.locator('svg')).toBeVisible()
  expect(await app.getStorage('searchHistory')).toBeNull()

  async function logOut() {
    await app.top.getByRole('button', { name: '退出登录' }).click()
    await app.dialog.getByRole('button', { name: '确定' }).click()
  }
  await backend.fail('/member/auth/logout', { answer: { code: 1, msg: '请稍后再试' } })
  await logOut()
  await expect(app.toast).toHaveText('请稍后再试')
  await logOut()
  await expect(page).toHaveURL('/pages/index/user')
  expect(await app.getStorage('token')).toBeNull()

  await phone.leaveAndReturn()
  await app.open('/pages/index/cart')
  await expect(app.top.getByText('登录后查看购物车')).toBeVisible()
  expect(await app.getStorage('token')).toBeNull()
})
