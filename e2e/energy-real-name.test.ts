import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const REAL_NAME = '/pages/activity/real-name'

async function submitIdentity(top: Locator, method: '选择认证' | '选择支付宝认证') {
  await top.getByRole('button', { name: method, exact: true }).click()
  await top.getByPlaceholder('输入姓名').fill(' 沈青岚 ')
  await top.getByPlaceholder('输入身份证').fill('33010219900307123x')
  await top.getByRole('button', { name: '立即认证' }).click()
}

test('the form says what is missing, and a cancelled face check can be made again', async ({ app, backend, page }) => {
  await app.signIn(10003)
  await app.open(REAL_NAME)
  await app.top.getByRole('button', { name: '请选择认证方式' }).click()
  await expect(app.toast).toHaveText('请选择认证方式')
  await app.top.getByRole('button', { name: '选择认证', exact: true }).click()
  const submit = app.top.getByRole('button', { name: '立即认证' })
  await submit.click()
  await expect(app.toast).toHaveText('请输入姓名')
  await app.top.getByPlaceholder('输入姓名').fill('沈青岚')
  await submit.click()
  await expect(app.toast).toHaveText('请输入正确的身份证号码')
  await expectAccessible(page)

  const faceCheck = page.getByRole('dialog', { name: '人脸核验' })
  await submitIdentity(app.top, '选择认证')
  await expect(app.top).toContainText('认证中...')
  await faceCheck.getByRole('button', { name: '取消' }).click()
  await expect(app.toast).toHaveText('你已取消实名认证')

  await submit.click()
  await faceCheck.getByRole('button', { name: '完成核验' }).click()
  const success = app.top.getByRole('dialog', { name: '恭喜实名认证成功' })
  await success.getByRole('button', { name: '立即加入算力交流群' }).click()
  await page.getByRole('dialog', { name: 'QQ 群资料' }).getByRole('button').click()
  await expectAccessible(page)
  await success.getByRole('button', { name: '关闭' }).click()
  await expect(app.top).toContainText('330***********123x')
  await expect(submit).toBeHidden()

  const starts = await backend.calls('/member/user/realname-verifications')
  expect(starts.at(-1)?.body).toMatchObject({ name: '沈青岚', idCard: '33010219900307123x' })
})

test('a member who returns early from Alipay is verified on a later return, even after a restart', async ({
  app,
  backend,
  page,
}) => {
  await app.signIn(10003)
  await app.open(REAL_NAME)
  await submitIdentity(app.top, '选择支付宝认证')
  await page.getByRole('button', { name: '不认证，返回 Voltara' }).click()
  await expect(app.toast).toHaveText('认证结果确认中，请稍后返回重试')

  await backend.control('finishFaceCheck')
  await app.open(REAL_NAME)
  await expect(app.top.getByRole('dialog', { name: '恭喜实名认证成功' })).toBeVisible()

  await app.open(REAL_NAME)
  await expect(app.top).toContainText('沈**')
  await expect(app.top.getByRole('dialog')).toBeHidden()
})

test('Alipay verifies where it is installed', async ({ app, phone, page }) => {
  await app.signIn(10003)
  await phone.set('installedApps', [])
  await app.open(REAL_NAME)
  await submitIdentity(app.top, '选择支付宝认证')
  await expect(app.toast).toHaveText('无法打开支付宝，请确认已安装支付宝')

  await phone.set('installedApps', ['alipay'])
  await submitIdentity(app.top, '选择支付宝认证')
  await page.getByRole('dialog', { name: '支付宝实名认证' }).getByRole('button', { name: '完成核验' }).click()
  await expect(app.toast).toHaveText('实名认证成功')
})

test('a browser has neither method, and says so', async ({ app, phone }) => {
  await app.signIn(10003)
  await phone.set('platform', 'H5')
  await app.open(REAL_NAME)
  await submitIdentity(app.top, '选择认证')
  await expect(app.toast).toHaveText('认证组件不可用，请更新 App')
  await submitIdentity(app.top, '选择支付宝认证')
  await expect(app.toast).toHaveText('请在 App 内使用支付宝认证')
  expect(await app.getStorage('mrw_alipay_realname_pending')).toBeFalsy()
})

test('the host that waited for a real name lights up on the way back, and the account says so', async ({
  app,
  backend,
  page,
  phone,
}) => {
  await backend.control('setHostVideos', { memberId: 10003, count: 10 })
  await app.signIn(10003)
  await app.open('/pages/activity/compute-center')
  await app.top.getByRole('button', { name: '算力主机，已点亮' }).click()
  await expect(app.dialog).toContainText('需要实名认证')
  await app.dialog.getByRole('button', { name: '去认证' }).click()

  await submitIdentity(app.top, '选择认证')
  const finish = page.getByRole('dialog', { name: '人脸核验' }).getByRole('button', { name: '完成核验' })
  await finish.waitFor()
  // A real face check hides the page, and shows it again before it answers.
  await phone.leaveAndReturn()
  await finish.click()
  await app.top.getByRole('dialog', { name: '恭喜实名认证成功' }).getByRole('button', { name: '关闭' }).click()
  await app.top.getByRole('button', { name: '返回' }).click()
  await expect(app.toast).toHaveText('算力主机解锁成功')
  expect(await backend.calls('/member/user/realname-verifications')).toHaveLength(1)

  await app.top.getByText('算力账号', { exact: true }).last().click()
  await expect(app.top.getByRole('button', { name: '实名认证' })).toContainText('已认证')
})
