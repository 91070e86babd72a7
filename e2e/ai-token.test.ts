import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { signInByPassword } from './support/login-page'
import { expect, test } from './support/test'

const WALLET = '/pages/user-extra/ai-token'
const ASSISTANT = '/pages/ai/index'

const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name, exact: true })

test.describe('the wallet', () => {
  test('a member without tokens exchanges compute, and the waiting message goes out', async ({ app, backend }) => {
    const compute = async () =>
      Number((await backend.control<{ available: string }>('ledger', { memberId: 10005, asset: 'compute' })).available)
    const before = await compute()
    await app.signIn(10005)
    await app.open(ASSISTANT)
    await expect(app.top.getByText('你好，今天想聊什么？')).toBeVisible()
    await app.top.getByRole('textbox').fill('你好')
    await button(app.top, '发送消息').click()
    await expect(app.dialog).toContainText('AI Token 余额不足')
    await expect(app.dialog).toContainText('当前可用 0 AI Token，本次最多需要 33 AI Token。')

    await button(app.dialog, '去兑换').click()
    await expect(app.top.getByText('暂无 Token 流水')).toBeVisible()
    await button(app.top, '确认兑换').click()
    await expect(app.toast).toHaveText('兑换成功')
    await expect(app.top.getByRole('listitem')).toContainText(['+50,000'])
    await expect(app.top.getByRole('region', { name: '余额' })).toContainText(/1284510\.78\s*累计兑换\s*50,000/)
    expect(await compute()).toBe(before - 50)

    await button(app.top, '返回').click()
    await expect(app.top.getByRole('button', { name: /AI Token/ })).toContainText(/5\s*万/)
    await expect(app.top.getByRole('textbox')).toHaveValue('你好')
    await button(app.top, '发送消息').click()
    await expect(app.top.getByText('今天想从哪件事开始？')).toBeVisible()
  })

  test('records page and filter, and a pull brings them back after the line was cut', async ({
    app,
    backend,
    page,
  }) => {
    const rows = app.top.getByRole('listitem')
    await app.signIn()
    await backend.fail('/ai/token/record/page', { status: 500 })
    await app.open(WALLET)
    await expect(app.top.getByText('流水暂时无法加载')).toBeVisible()
    await expect(app.toast).toBeHidden()
    await app.pullDown()
    await expect(rows).toHaveCount(10)
    await expectAccessible(page)

    for (const count of [20, 25]) {
      await app.scrollToEnd()
      await expect(rows).toHaveCount(count)
    }
    await expect(app.top.getByText('没有更多了')).toBeVisible()
    await app.top.getByRole('tab', { name: '入账' }).click()
    await expect(rows).toContainText(['+6,000', '+20,000', '+100,000'])
    await expect(app.top.getByRole('tab', { name: '入账' })).toBeInViewport()

    await app.top.getByLabel('兑换数量').fill('1.5')
    await expect(app.top.getByText('1,500 AI Token')).toBeVisible()
    await app.top.getByLabel('兑换数量').fill('0')
    await expect(button(app.top, '确认兑换')).toBeDisabled()

    await button(app.top, '返回').click()
    await expect(page).toHaveURL(/pages\/index\/user/)
  })

  test('a visitor gets the login page in its place, which knows the way back', async ({ app, page }) => {
    await app.open(WALLET)
    await expect(page).toHaveURL(/pages\/index\/login/)
    await expect(page.locator('.page')).toHaveCount(1)
    await page.reload()
    await signInByPassword(app.top)
    await expect(page).toHaveURL(WALLET)
  })
})

test.describe('the drawer and the sheets', () => {
  /** From the middle of the row, by a finger. */
  async function swipe(row: Locator, right: number) {
    const { x = 0, y = 0, width = 0, height = 0 } = (await row.boundingBox()) ?? {}
    const session = await row.page().context().newCDPSession(row.page())
    const at = (moved: number) => [{ x: x + width / 2 + moved, y: y + height / 2 }]
    await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) })
    for (const share of [0.5, 1])
      await session.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(right * share) })
    // A finger that lifts at speed starts a fling, and the browser spends the next tap on stopping that.
    await row.page().waitForTimeout(200)
    await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await session.detach()
  }

  function drawerOf(top: Locator) {
    const drawer = top.getByRole('dialog', { name: '历史对话' })
    return {
      drawer,
      row: (title: string) => drawer.getByRole('listitem').filter({ hasText: title }),
      openDrawer: () => button(top, '打开历史会话').click(),
    }
  }

  test.beforeEach(async ({ app }) => {
    await app.signIn()
    await app.open(ASSISTANT)
    await expect(app.top.getByText('再短一点，适合发朋友圈')).toBeVisible()
  })

  test('a conversation is renamed, swiped away and deleted, and another one opened', async ({ app, page }) => {
    const { drawer, row, openDrawer } = drawerOf(app.top)
    await openDrawer()
    await expect(drawer).toContainText('5 个会话')
    await expectAccessible(page)

    await button(row('每日口算'), '重命名').click()
    await expect(app.dialog.getByRole('textbox')).toHaveValue('每日口算')
    await app.dialog.getByRole('textbox').fill(' 乘法练习 ')
    await button(app.dialog, '确定').click()
    await expect(app.toast).toHaveText('已重命名')

    await swipe(row('乘法练习'), -60)
    await expect(button(row('乘法练习'), '重命名')).toBeHidden()
    await button(row('乘法练习'), '删除').tap()
    await expect(app.dialog).toContainText('确定删除「乘法练习」吗？')
    await button(app.dialog, '取消').click()
    await button(row('乘法练习'), '删除').tap()
    await button(app.dialog, '删除').click()
    await expect(app.toast).toHaveText('已删除')
    await expect(drawer).toContainText('4 个会话')

    await row('手冲茶壶推广文案').tap()
    await swipe(row('给小店起个名字'), -60)
    await row('周末去哪儿').tap()
    await expect(drawer).toBeHidden()
    await expect(app.top.getByText('如果下雨呢？')).toBeVisible()
  })

  test('a mouse swipes too, and a click on the shifted row only puts it back', async ({ app, page }) => {
    const { drawer, row, openDrawer } = drawerOf(app.top)
    const rename = button(row('周末去哪儿'), '重命名')
    await openDrawer()
    await row('周末去哪儿').hover({ position: { x: 150, y: 30 } })
    await page.mouse.down()
    await row('周末去哪儿').hover({ position: { x: 90, y: 30 } })
    await page.mouse.up()
    await expect(rename).toBeHidden()

    await row('周末去哪儿').click({ position: { x: 40, y: 30 } })
    await expect(rename).toBeVisible()
    await expect(drawer).toBeVisible()
  })

  test('while a reply is on its way nothing is started, opened or deleted', async ({ app, backend }) => {
    const { drawer, row, openDrawer } = drawerOf(app.top)
    await backend.control('nextChatReply', { thinkMs: 30_000 })
    await app.top.getByRole('textbox').fill('你好')
    await button(app.top, '发送消息').click()
    await openDrawer()

    await expect(button(drawer, '开启新对话')).toBeDisabled()
    await row('周末去哪儿').tap()
    await swipe(row('周末去哪儿'), -60)
    await button(row('周末去哪儿'), '删除').click()
    await expect(app.dialog).toBeHidden()
    await button(drawer, '关闭').click()
    await expect(app.top.getByText('思考中')).toBeVisible()
  })

  test('a vendor only changes the list; a model is chosen, and decides about pictures', async ({ app, page }) => {
    const sheet = app.top.getByRole('dialog', { name: '选择模型' })
    await app.top.getByRole('button', { name: /通用对话模型/ }).click()
    await expect(sheet.getByRole('tab')).toHaveText(['Qwen', 'DeepSeek', '智谱 GLM', '豆包'])
    await expect(sheet.getByRole('option', { selected: true })).toContainText(/推荐.*输入 2000.00\s*\/\s*输出 8000.00/)
    await expectAccessible(page)

    await sheet.getByRole('tab', { name: '豆包' }).click()
    await expect(sheet.getByRole('option', { name: '新模型内测' })).toContainText(/待配置.*待配置.*暂不可发送/)
    await sheet.getByRole('tab', { name: '智谱 GLM' }).click()
    await sheet.getByRole('option', { name: '图片理解' }).click()
    await expect(sheet).toBeHidden()

    await button(app.top, '添加素材').click()
    await expect(app.top.getByRole('button', { name: '上传图片' })).toContainText('当前模型支持图片聊天')
  })
})
