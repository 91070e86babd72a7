import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const BUREAU = '/pages/activity/operations-bureau'

test('an inviter scrolls through the team and finds the number that a member has saved', async ({ app, page }) => {
  await app.signIn(10002)
  await app.open('/pages/activity/compute-account')
  await app.top.getByRole('button', { name: '社交信息' }).click()
  await app.top.getByRole('textbox', { name: 'QQ' }).fill('52013148')
  await app.top.getByRole('button', { name: '保存' }).click()
  await expect(app.toast).toHaveText('社交信息已保存')

  await app.signIn(10001)
  await app.open('/pages/activity/compute-account')
  await app.top.getByRole('button', { name: '管理局' }).click()
  await expect(app.top).toContainText(/上级ID：10005.*直推概览\s*总人数\s*45.*间推概览\s*总人数\s*25/)
  const rows = app.top.getByRole('button', { name: /\d{4}-\d\d-\d\d/ })
  for (const count of [20, 40, 45]) {
    await expect(rows).toHaveCount(count)
    await app.scrollToEnd()
  }
  await expectAccessible(page)

  await rows.filter({ hasText: '10002' }).click()
  const card = app.top.getByRole('dialog', { name: '周小满' })
  await expect(card).toContainText(/已激活.*普通合伙人.*微信\s*--\s*QQ\s*52013148/)
  await expect(card.getByRole('button', { name: '复制微信' })).toHaveCount(0)
  await card.getByRole('button', { name: '复制QQ' }).click()
  await expect(app.toast).toHaveText('QQ已复制')
  await page.mouse.click(10, 400)
  await expect(card).toBeHidden()
})

test('a team that has been read to its end is still there after another page', async ({ app, page }) => {
  await app.signIn()
  await app.open(BUREAU)
  const end = app.top.getByText('没有更多了')
  await expect(async () => {
    await app.scrollToEnd()
    await expect(end).toBeVisible({ timeout: 500 })
  }).toPass()
  await app.go('/pages/order/list')
  await expect(app.top).toContainText('待付款')
  const again = page.waitForResponse(/team-page/)
  await page.goBack()
  await (await again).finished()
  await page.waitForTimeout(100)
  await expect(end).toBeVisible()
})

test('a team page without data is a failure, not an empty team', async ({ app, backend }) => {
  await app.signIn()
  await backend.fail('/member/fans/team-page', { answer: { code: 0, data: null } })
  await app.open(BUREAU)
  await app.top.getByRole('button', { name: '重新加载' }).click()
  await expect(app.top).toContainText('周小满')
})

for (const [query, target] of [
  ['', '/pages/activity/compute-account'],
  ['?source=register-success&mobile=13800138000', '/pages/public/register-success?mobile=13800138000&status='],
] as const) {
  test(`as the only page, the bureau goes back to ${target}`, async ({ app, page }) => {
    await app.signIn()
    await app.open(BUREAU + query)
    await app.top.getByRole('button', { name: '返回' }).click()
    await expect(page).toHaveURL(target)
  })
}
