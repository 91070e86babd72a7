import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

test('goods lines read their price, points and count', async ({ app, page }) => {
  await app.open('/workbench/cards')
  const lines = app.top.getByRole('region', { name: '商品行' })
  await expect(lines).toContainText(/云雾白,标准版\s*￥479\.00\s*x 2/)
  await expect(lines).toContainText(/积分加现金\s*￥10\.00\s*\+\s*200\s*x 1/)
  await expect(lines).toContainText(/只用积分\s*200$/)
  await expectAccessible(page)
})

test('the edit button of an address keeps its tap from the row', async ({ app, page }) => {
  await app.signIn()
  await app.open('/workbench/cards')
  await app.top.getByRole('button', { name: '编辑收货地址' }).first().click()
  await expect(page).toHaveURL(/\/pages\/user\/address\/edit\?id=1$/)
  expect(await page.getByText('选择了地址').count()).toBe(0)

  await page.goBack()
  await app.top.getByRole('button', { name: /文三路/ }).click()
  await expect(app.toast).toHaveText('选择了地址')
})
