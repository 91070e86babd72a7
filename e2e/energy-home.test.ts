import { expectAccessible } from './support/accessible'
import { signInOver } from './support/login-popup'
import { button, tab } from './support/mall'
import { expect, test } from './support/test'

const GAMES = '/pages/activity/fun-game'

test('a visitor signs in over the compute centre, and the account follows what they spend', async ({
  app,
  backend,
}) => {
  await app.open('/pages/index/user')
  await app.top.getByRole('button', { name: '智算中心' }).click()
  await signInOver(app.top)
  await expect(app.top).toContainText(/今日生成\s*0\.36\s*累计生成\s*13\.32/)
  await expect(button(app.top, '算力主机，已点亮')).toBeVisible()

  await tab(app.top, '算力账号').click()
  await expect(app.top).toContainText('UID：10001')
  await expect(app.top).toContainText('3,680.12')

  const order = await backend.control<{ id: number }>('createPayOrder', { computeComboMaxRate: 100 })
  await app.go(`/pages/pay/index?id=${order.id}`)
  await app.top.getByRole('radio', { name: '纯算力支付' }).click()
  await expect(app.top).toContainText(/实付算力\s*52\.5算力/)
  await button(app.top, '立即支付').click()
  await expect(app.top.getByText('支付成功')).toBeVisible()
  await app.top.page().goBack()
  await expect(app.top).toContainText('3,627.62')
})

test('games open, and the compute centre stays as it was left', async ({ app, backend, page }) => {
  await app.signIn()
  await app.open(`${GAMES}?navCapsule=game`)
  await expect(button(app.top, '进入每日任务')).toBeVisible()
  await expectAccessible(page)
  expect(await backend.calls('/energy/facility/home')).toEqual([])

  await tab(app.top, '智算中心').click()
  await button(app.top, /^下一个/).click()
  await tab(app.top, 'Tav玩游戏').click()
  // The entries load anew at every return.
  await expect(async () => {
    await button(app.top, 'Mirrit吃鸡，敬请期待').click()
    await expect(app.toast).toHaveText('Mirrit吃鸡开发中', { timeout: 500 })
  }).toPass()

  await button(app.top, '进入机甲入侵保卫战').click()
  const game = page.getByRole('dialog', { name: '网页 MECHA_DEFENSE' })
  await expect(game).toContainText('已登录')
  await button(game, '返回 Voltara').click()
  await expect(app.top.getByRole('dialog')).toBeHidden()

  await button(app.top, '进入超算解密').click()
  await expect(app.top).toContainText('3,680.125')
  await page.goBack()

  await tab(app.top, '智算中心').click()
  await expect(app.top.getByRole('heading', { name: '小型算力中心' })).toBeVisible()
  await button(app.top, '算力生态').click()
  await expect(app.top).toContainText(/减产规则.*58%/s)
})

test('a visitor signs in before a game opens, and the back key gives up a slow opening', async ({ app, phone }) => {
  await phone.script('webview.openCommunicating', { silent: true })
  await app.open(GAMES)
  await button(app.top, '进入机甲入侵保卫战').click()
  await signInOver(app.top)
  await button(app.top, '进入机甲入侵保卫战').click()
  const opening = app.top.getByRole('dialog', { name: '正在打开游戏' })
  await expect(opening).toContainText('正在打开…')
  await expect.poll(() => phone.calls('webview.openCommunicating')).toHaveLength(1)

  await phone.pressBackKey()
  await expect(opening).toBeHidden()
  expect(await phone.calls('webview.cancelOpen')).toHaveLength(1)
})

for (const [setting, value] of [
  ['platform', 'H5'],
  ['os', 'ios'],
] as const) {
  test(`one step back leaves the activity, whatever tabs were visited (${value})`, async ({ app, page, phone }) => {
    await phone.set(setting, value)
    await app.signIn()
    await app.open('/pages/index/user')
    await button(app.top, '智算中心').click()
    for (const name of ['算力账号', 'Tav玩游戏']) await tab(app.top, name).click()
    await page.goBack()
    await expect(page).toHaveURL('/pages/index/user')
  })
}
