import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const BUSINESS_SERVICE = '/pages/activity/business-service'
const SOCIAL_INFO = '/pages/activity/social-info'

test('contacts are checked, saved, and there on the next visit', async ({ app, backend, page }) => {
  await app.signIn(10002)
  await app.open(SOCIAL_INFO)
  const qq = app.top.getByPlaceholder('输入QQ账号')
  const save = app.top.getByRole('button', { name: '保存' })
  await qq.fill('5201314a')
  await save.click()
  await expect(app.toast).toHaveText('QQ号只能填写数字')
  await expect(qq).toBeFocused()
  await qq.fill(' 52013148 ')
  await backend.fail('/member/user-profile/contact/save', { answer: { code: 500, msg: '系统繁忙' } })
  await save.click()
  await expect(app.toast).toHaveText('系统繁忙')
  await expect(app.toast).toBeHidden()
  await expect(qq).toHaveValue('52013148')
  await save.click()
  await expect(app.toast).toHaveText('社交信息已保存')
  await expectAccessible(page)

  await app.open(SOCIAL_INFO)
  await expect(qq).toHaveValue('52013148')
})

test('contacts that could not be loaded cannot be saved over', async ({ app, backend }) => {
  await app.signIn()
  await backend.fail('/member/user-profile/contact/get', { status: 0, times: 99 })
  await app.open(SOCIAL_INFO)
  await expect(app.top).toContainText('社交信息加载失败')
  await expect(app.top.getByRole('button', { name: '保存' })).toBeHidden()

  await backend.mend()
  await app.top.getByRole('button', { name: '重新加载' }).click()
  await expect(app.top.getByPlaceholder('输入微信账号')).not.toHaveValue('')
})

test('help leads on to the official group, whose number is copied when nothing opens', async ({ app, phone, page }) => {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await phone.script('openUrl', { answer: { ok: false }, twice: true })
  await app.open('/pages/activity/help-center')
  const solution = app.top.getByRole('region', { name: '解决方案' })
  await expect(solution).toContainText('温馨提示')
  await app.top.getByRole('button', { name: '实名认证失败怎么办？' }).click()
  await expect(solution.getByText('一天最多认证三次，第二天再来。', { exact: true })).toBeInViewport()
  await expect(solution).not.toContainText('温馨提示')
  await expectAccessible(page)

  await app.top.getByRole('button', { name: '仍未解决' }).click()
  await app.top.getByRole('button', { name: '加入官方群' }).first().click()
  await expect(app.toast).toHaveText('未能拉起QQ，群号100000086已复制')
  expect(await phone.calls('openUrl')).toEqual([
    expect.stringContaining('uin=100000086'),
    expect.stringMatching(/^https:/),
  ])
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('100000086')
})

test('a browser goes straight to the group’s invite link', async ({ app, phone, page }) => {
  await phone.set('platform', 'H5')
  await app.open(BUSINESS_SERVICE)
  const opened = page.context().waitForEvent('page')
  await app.top.getByRole('button', { name: '加入官方群' }).last().click()
  await expect((await opened).getByRole('heading')).toHaveText('Voltara 算力交流群')
})

test('an adviser’s account and picture do only their own job', async ({ app, phone, page }) => {
  await app.open(BUSINESS_SERVICE)
  const adviser = app.top.getByRole('region', { name: '算力交流' })
  await adviser.getByRole('button', { name: 'voltara-service' }).click()
  await expect(app.toast).toHaveText('算力交流已复制')
  await adviser.getByRole('button', { name: '保存' }).click()
  await expect(app.toast).toHaveText('算力交流二维码已保存')
  await expectAccessible(page)
  await adviser.getByRole('button', { name: '算力交流二维码' }).click()
  await expect(app.top.getByRole('dialog')).toBeVisible()
  expect(await phone.calls('openUrl')).toEqual([])

  await phone.pressBackKey()
  await app.top.getByRole('button', { name: '欢迎咨询合作' }).click()
  await expect.poll(() => phone.calls('openUrl')).toEqual([expect.stringContaining('voltara-mall')])
})

test('what is not configured says so, and a broken picture gets another chance', async ({
  app,
  backend,
  phone,
  page,
}) => {
  const data = { businessCooperationQrUrl: 'https://img.voltara.example/pay/business-qr.png' }
  await backend.fail('/member/config/get', { answer: { code: 0, data }, times: 99 })
  await backend.fail('/app/entry-configs', { status: 0, times: 99 })
  await page.route('**/business-qr.png', route => route.abort(), { times: 1 })
  await app.open(BUSINESS_SERVICE)
  await expect(app.top).toContainText('商务合作二维码暂未配置')
  await expect(app.top.getByRole('button', { name: /预览|保存/ })).toHaveCount(0)
  const adviser = app.top.getByRole('region', { name: '官方通知' })
  await adviser.getByRole('button', { name: '暂未配置' }).click()
  await expect(app.toast).toHaveText('官方通知暂未配置')
  await app.top.getByRole('button', { name: '欢迎咨询合作' }).click()
  await expect(app.toast).toHaveText('微信在线客服暂未配置')

  await adviser.click()
  await page.getByRole('dialog', { name: 'QQ 群资料' }).getByRole('button').click()
  await expect(app.top.getByRole('button', { name: '保存二维码' })).toBeVisible()
  expect(await phone.calls('openUrl')).toHaveLength(1)
})
