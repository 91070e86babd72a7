import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

test.beforeEach(({ app }) => app.open('/workbench/dialogs'))

test('the list sheet opens on its choice, and takes another at a tap or at its button', async ({ app, page }) => {
  await app.top.getByRole('button', { name: /上门时间/ }).click()
  await expect(app.top.getByRole('radio', { checked: true })).toBeInViewport()
  await expectAccessible(page)
  await app.top.getByRole('radio', { name: '今天 9:00-11:00' }).click()
  await expect(app.top.getByText('上门时间：今天 9:00-11:00')).toBeVisible()

  await app.top.getByRole('button', { name: /申请原因/ }).click()
  await app.top.getByRole('radio', { name: '包装破损' }).click()
  await expect(app.top.getByText('申请原因：请选择')).toBeAttached()
  await app.top.getByRole('button', { name: '确定' }).click()
  await expect(app.top.getByText('申请原因：包装破损')).toBeVisible()
})

test('a long press is no tap, and a tap on the current tab is told apart', async ({ app }) => {
  const held = app.top.getByRole('button', { name: '按住我' })
  await held.click({ delay: 1500 })
  await held.tap()
  await app.top.getByRole('tab', { name: '全部' }).click()
  await expect(app.top.getByRole('log')).toHaveText('长按，轻点，再点 全部')
})

test('the dialog hands over what was typed, and the back key closes the video', async ({ app, phone }) => {
  await app.top.getByRole('button', { name: '输入' }).click()
  await app.top.getByRole('textbox').fill('12')
  await app.top.getByRole('button', { name: '确认' }).click()
  await app.top.getByRole('button', { name: '视频教程' }).click()
  await expect(app.top.locator('video')).toBeVisible()
  await phone.pressBackKey()
  await expect(app.top.locator('video')).toHaveCount(0)
  await expect(app.top.getByRole('log')).toContainText(/确认 12.*看完/)
})
