import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const ECOSYSTEM = '/pages/activity/compute-ecosystem'
const OVERVIEW = '/energy/compute-ecosystem/overview'

test('the ecosystem lists its exact tiers, and keeps them when a reload brings nothing', async ({
  app,
  backend,
  phone,
  page,
}) => {
  await app.signIn()
  await app.open(ECOSYSTEM)
  const rules = app.top.getByRole('table', { name: '减产规则' })
  await expect(rules.getByRole('row', { name: '58% 0.512' })).toBeVisible()
  await expect(app.top).toContainText('2,100,000,000')
  await expectAccessible(page)

  await backend.fail(OVERVIEW, { answer: { code: 0, data: null } })
  const answered = page.waitForResponse(`**${OVERVIEW}`)
  await phone.leaveAndReturn()
  await (await answered).finished()
  await expect(rules).toContainText('58%')

  await app.top.getByRole('button', { name: '返回' }).click()
  await expect(page).toHaveURL(/compute-center$/)
})

test('a visitor sees zeros behind the login', async ({ app }) => {
  await app.open(ECOSYSTEM)
  await expect(app.top.getByRole('dialog')).toContainText('登录')
  await expect(app.top).toContainText('规则同步中')
})

test('the user centre leads to the first poster, and the second shows the member’s compute', async ({ app, page }) => {
  await app.signIn()
  await app.open('/pages/index/user')
  await app.top.getByText('机甲保卫战').click()
  await expect(app.top.getByRole('img', { name: '机甲入侵保卫战' })).toBeVisible()
  await app.top.getByRole('button', { name: '返回上一页' }).click()
  await expect(page).toHaveURL(/index\/user$/)

  await app.open('/pages/activity/mecha-defense2')
  await expect(app.top).toContainText('3,680.12')
  await expectAccessible(page)
  // With no page below, the bar's arrow would lead nowhere.
  await expect(app.top.getByRole('button', { name: '返回', exact: true })).toBeHidden()
  await app.top.getByRole('button', { name: '返回上一页' }).click()
  await expect(page).toHaveURL(/fun-game$/)
})
