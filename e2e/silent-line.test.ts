// A host that takes every request and answers none. A call gives up after a minute, which nobody waits for.
import type { Page } from '@playwright/test'
import { expect, test } from './support/test'

const BOOK = '/pages/user/address/list'

/** Held back in the browser: on the one server that stands in for all hosts, they would keep other calls waiting. */
const silenceFirstHost = (page: Page) => page.route('**/__hosts/api.voltara.example/**', () => {})

test.beforeEach(({ app }) => app.signIn())

test('at the start the address book comes from the second host, and can be tapped', async ({ app, page }) => {
  await silenceFirstHost(page)
  await app.open(BOOK)
  await expect(app.top).toContainText('林知夏')
  await app.top.getByRole('button', { name: '新增收货地址' }).click()
  await expect(page).toHaveURL('/pages/user/address/edit')
  expect(await app.toast.count()).toBe(0)
})

for (const os of ['android', 'ios'])
  test(`at the first start home shows its goods on ${os}`, async ({ app, page, phone }) => {
    await phone.set('os', os)
    await silenceFirstHost(page)
    await app.open()
    await expect(app.top).toContainText('已售')
  })

test('in a running app a page that waits can be left, and the next has its answer soon', async ({
  app,
  page,
  phone,
}) => {
  const shield = page.locator('.shield')
  await app.open('/pages/user/address/edit')
  await expect.poll(() => phone.calls('host.configure')).toHaveLength(1)
  await silenceFirstHost(page)
  await app.go(BOOK)
  await expect(shield).toBeVisible()
  await page.goBack()
  await expect(shield).toBeHidden({ timeout: 1000 })

  await app.go(BOOK)
  await expect(app.top).toContainText('林知夏')
})

test('a page that waits is left by its own bar and tabs, and takes no other tap', async ({ app, page }) => {
  // The shield lies over them, which the driver would wait for.
  const tap = (name: string) => app.top.getByRole('button', { name, exact: true }).click({ force: true })
  await app.open('/pages/index/category')
  await app.top.getByRole('button', { name: '首页' }).waitFor()
  await page.route('**/app-api/**', () => {})
  await app.go(BOOK)
  await expect(page.locator('.shield')).toBeVisible()
  await tap('新增收货地址')
  await tap('返回')
  await expect(page).toHaveURL('/pages/index/category')

  await page.reload()
  await expect(page.locator('.shield')).toBeVisible()
  await tap('首页')
  await expect(page).toHaveURL('/pages/index/index')
})
