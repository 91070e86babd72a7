import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

for (const plainBrowser of [false, true]) {
  test(`the first start ${plainBrowser ? 'in a browser' : 'on a phone'} sends nothing before the consent`, async ({
    app,
    backend,
    page,
    phone,
  }) => {
    await phone.set('firstStart', true)
    await phone.set('plainBrowser', plainBrowser)
    await page.goto('/pages/index/cart')
    for (const policy of ['用户协议', '隐私政策']) {
      await page.getByRole('button', { name: `《${policy}》` }).click()
      await expect(page.getByRole('heading', { name: `Voltara${policy}` })).toBeVisible()
      await page.getByRole('button', { name: '返回' }).click()
    }
    await page.getByRole('button', { name: '不同意' }).click()
    await expect(page.getByRole('button', { name: '退出应用' })).toHaveCount(plainBrowser ? 0 : 1)
    await expectAccessible(page)
    await phone.leaveAndReturn()

    await page.reload()
    await expect(page.getByRole('dialog', { name: '欢迎使用 Voltara' })).toBeVisible()
    expect(await backend.calls()).toEqual([])
    expect(await app.getStorage('mrw_app_install_id')).toBeNull()

    await page.getByRole('button', { name: '同意并继续' }).click()
    await expect(app.top.getByText('登录后查看购物车')).toBeVisible()
    await expect.poll(() => backend.calls()).not.toEqual([])
    await page.reload()
    await expect(app.top.getByText('登录后查看购物车')).toBeVisible()
  })
}

test('the app carries its policies and fetches every other article', async ({ app, backend, page }) => {
  await app.open('/pages/public/richtext?type=Privacy-Policy')
  await expect(app.top.getByRole('heading', { level: 3 })).toHaveCount(10)
  expect(await backend.calls('/promotion/article/get')).toEqual([])

  await backend.fail('/promotion/article/get', {
    answer: { code: 0, data: { title: '会员须知', content: '<p>正文</p>' } },
  })
  await app.go('/pages/public/richtext?id=1')
  await expect(app.top.getByText('正文')).toBeVisible()
  await expect(app.top.getByText('会员须知')).toBeVisible()
  await expect(page).toHaveTitle('会员须知')

  await app.go('/pages/public/richtext?id=906')
  await expect(app.top.getByText('内容暂未配置')).toBeVisible()
})

test('the settings lead to the about text and to both policies', async ({ app, phone }) => {
  await app.open('/pages/public/setting')
  for (const [name, heading] of [
    ['关于我们', '关于Voltara'],
    ['《用户协议》', 'Voltara用户协议'],
    ['《隐私政策》', 'Voltara隐私政策'],
  ]) {
    await app.top.getByRole('button', { name }).click()
    await expect(app.top.getByRole('heading', { name: heading })).toBeVisible()
    await phone.pressBackKey()
  }
})
