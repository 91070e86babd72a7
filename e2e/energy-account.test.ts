import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'
import { touch } from './support/touch'

const ACCOUNT = '/pages/activity/compute-account'

const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name })

test('the account is read anew at every return, and keeps what it showed when that fails', async ({
  app,
  backend,
  page,
}) => {
  const comeBack = async () => {
    await app.top.getByRole('tab', { name: 'Tav玩游戏' }).click()
    await app.top.getByRole('tab', { name: '算力账号' }).click()
  }
  await app.signIn()
  await app.open(ACCOUNT)
  await expect(button(app.top, /^算力 /)).toContainText('3,680.12')
  await expect(button(app.top, '实名认证')).toContainText('已认证')
  await expectAccessible(page)
  await button(app.top, '复制UID').click()
  await expect(app.toast).toHaveText('UID 已复制')

  await backend.control('assets', { compute: '12345.678' })
  await comeBack()
  await expect(button(app.top, /^算力 /)).toContainText('1.23万')
  await backend.fail('/member/user/get', { answer: { code: 400, msg: '请稍候' } })
  await comeBack()
  await expect(app.toast).toHaveText('请稍候')
  await expect(button(app.top, /^算力 /)).toContainText('1.23万')

  await backend.fail('/energy/store-manager/my', { answer: { code: 400 } })
  await button(app.top, '店长中心').click()
  await expect(app.toast).toHaveText('店长信息获取失败，请稍后重试')
  await button(app.top, '店长中心').click()
  await expect(page).toHaveURL('/pages/activity/manager-center')
})

test('one retry brings the balances and the inviter entry', async ({ app, backend }) => {
  await app.signIn(10003)
  await app.open()
  for (const path of ['/member/user/get', '/member/user/update-parent/status'])
    await backend.fail(path, { status: 0, times: 99 })
  await app.go(ACCOUNT)
  await expect(button(app.top, '重新加载')).toBeVisible()
  await backend.mend()
  await button(app.top, '重新加载').click()
  await expect(app.top).toContainText('UID：10003')
  await expect(button(app.top, '查看邀请人')).toBeVisible()
  await expect(button(app.top, '店长中心')).toHaveCount(0)
})

test('a new member binds an inviter while the backend takes its time', async ({ app, backend, page }) => {
  await app.signIn(await backend.control<number>('register'))
  await backend.control('inviterProcessing', { times: 3 })
  await app.open(ACCOUNT)
  await button(app.top, '查看邀请人').click()
  const dialog = app.top.getByRole('dialog', { name: '未绑定任何邀请人' })
  await expect(dialog).toContainText(/7[12]:\d\d:\d\d\s*将自动分配平台邀请ID/)

  await dialog.getByRole('textbox').fill('10001')
  await button(dialog, '查询邀请人').click()
  await expect(app.toast).toHaveText('已查询到邀请人，请核对后再次确认')
  await expect(dialog).toContainText(/林知夏\s*UID：10001/)
  await expectAccessible(page)
  await page.waitForTimeout(1100)
  await button(dialog, '确认邀请人绑定').click()
  await expect(app.toast).toHaveText('关系处理中，请稍后使用同一信息重试', { timeout: 10_000 })
  await button(dialog, '确认邀请人绑定').click()
  await expect(app.toast).toHaveText('邀请人绑定成功')
  await expect(app.top.getByRole('dialog', { name: '林知夏' })).toContainText(/UID\s*10001\s*微信\s*zhixia_lin/)

  const [first, ...repeats] = (await backend.calls('/member/user/update-parent')).map(({ body }) => body)
  expect(first).toEqual({ requestId: expect.stringMatching(/^parent-change-.{36}$/), newParentUserId: 10001 })
  expect(repeats).toEqual([first, first, first])
})

test.describe('invite posters', () => {
  test.use({ permissions: ['clipboard-read', 'clipboard-write'] })

  test.beforeEach(({ app }) => app.signIn())

  async function openPosters(app: { open(url: string): Promise<void>; top: Locator }) {
    await app.open(ACCOUNT)
    await button(app.top, '领取专属海报').click()
    return app.top.getByRole('dialog', { name: '邀请海报' })
  }

  test('are swiped, copied and saved in the App', async ({ app, page, phone }) => {
    const preview = await openPosters(app)
    const caption = preview.getByRole('paragraph').last()
    await expect(caption).toHaveText('好礼相送')
    await expectAccessible(page)

    await touch(page, ...[280, 240, 180, 120].map(x => [{ x, y: 380 }]))
    await expect(caption).toHaveText('算力同行')
    for (const name of ['好礼相送', '品质生活']) {
      await page.mouse.move(120, 380)
      await page.mouse.down()
      await page.mouse.move(260, 380, { steps: 4 })
      await page.mouse.up()
      await expect(caption).toHaveText(name)
    }

    await button(preview, '复制邀请链接').click()
    await expect(app.toast).toHaveText('邀请链接已复制')
    expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(/\/invite\?inviteCode=LZX8000$/)
    await button(preview, '保存全部 3 张').click()
    await expect(app.toast).toHaveText('3 张海报已全部保存')
    expect(await phone.get('album')).toHaveLength(3)

    await page.route('**/poster-energy.webp', route => route.fulfill({ status: 404 }))
    await button(preview, '保存全部 3 张').click()
    await expect(app.toast).toHaveText('已保存 1 张，剩余海报保存失败，请稍后重试')
    expect(await phone.get('album')).toHaveLength(4)
  })

  test('are downloads in a browser', async ({ app, page, phone }) => {
    const files: string[] = []
    page.on('download', download => files.push(download.suggestedFilename()))
    await phone.set('platform', 'H5')
    const preview = await openPosters(app)
    await button(preview, '保存全部 3 张').click()
    await expect(app.toast).toHaveText('已调用 3 张海报下载')
    await button(preview, '保存当前').click()
    await expect(app.toast).toHaveText('已调用浏览器下载，请查看下载记录')
    await expect.poll(() => files).toEqual(Array(4).fill('merrowin-invite-poster.png'))
  })

  test('need the album’s permission in a mini program', async ({ app, page, phone }) => {
    await phone.set('platform', 'WechatMiniProgram')
    await phone.set('scopes', { 'scope.writePhotosAlbum': false })
    const preview = await openPosters(app)
    await button(preview, '保存当前').click()
    await expect(app.dialog).toContainText('允许访问相册后，将继续保存本次邀请海报')
    await button(app.dialog, '取消').click()
    await expect(app.toast).toHaveText('未获得相册权限，无法保存海报')

    await button(preview, '保存当前').click()
    await button(app.dialog, '去设置').click()
    await page.getByRole('button', { name: '允许', exact: true }).click()
    await expect(app.toast).toHaveText('当前海报已保存到手机')
  })

  test('hide the tab bar on iOS', async ({ app, phone }) => {
    await phone.set('os', 'ios')
    const preview = await openPosters(app)
    await expect(app.top.getByRole('tab', { name: '算力账号' })).toBeHidden()
    await button(preview, '关闭邀请海报').click()
    await expect(app.top.getByRole('tab', { name: '算力账号' })).toBeVisible()
  })
})
