import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name, exact: true }).last()
const rows = (top: Locator) => top.getByRole('log').getByRole('listitem')
const scrollUp = (top: Locator) => top.getByRole('log').evaluate(log => log.scrollTo(0, -log.scrollHeight))

test.beforeEach(async ({ app }) => {
  await app.signIn()
  await app.open('/pages/goods/index?id=1001')
  await button(app.top, '更多').click()
  await button(app.top.getByRole('dialog'), '客服').click()
  await expect(app.top.getByRole('heading', { name: '连接客服成功' })).toBeVisible()
  await expect(rows(app.top)).toHaveCount(20)
})

test('the history pages back to its start, with a picture sent on the way, each message once', async ({
  app,
  page,
}) => {
  await expectAccessible(page)
  await scrollUp(app.top)
  await expect.poll(() => rows(app.top).count()).toBeGreaterThan(20)
  await button(app.top, '更多工具').click()
  for (const name of ['图片', /相册/, '苹果', '完成']) await page.getByRole('button', { name, exact: true }).click()
  await expect(button(app.top, '有新消息')).toBeVisible()

  await expect(async () => {
    await scrollUp(app.top)
    await expect(rows(app.top)).toHaveCount(48, { timeout: 500 })
  }).toPass()
  await button(app.top, '有新消息').click()
  await expect(rows(app.top).last().getByRole('img', { name: '图片' })).toBeInViewport()
})

test('typed text is text, shows once with its emoji, and is answered', async ({ app }) => {
  await app.top.getByRole('textbox').fill('a<b <img src=x>')
  await button(app.top, '表情').click()
  await button(app.top, '[大笑]').click()
  await button(app.top, '发送').click()

  await expect(rows(app.top).last()).toContainText('收到，我这就帮您看一下')
  await expect(rows(app.top).last().getByRole('img', { name: '客服' })).toBeVisible()
  const sent = rows(app.top).filter({ hasText: 'a<b <img src=x>' })
  await expect(sent.getByRole('img', { name: '[大笑]' })).toHaveCount(1)
  await expect(rows(app.top)).toHaveCount(22)
})

test('what is typed while a message is on its way stays, and so does a message that did not go out', async ({
  app,
  backend,
}) => {
  const SEND = '/promotion/kefu-message/send'
  const entry = app.top.getByRole('textbox')
  await entry.fill('  ')
  await entry.press('Enter')
  await backend.fail(SEND, { delayMs: 1000 })
  await entry.fill('第一句')
  await entry.press('Enter')
  await entry.fill('第二句')
  await expect(app.toast).toHaveText('发送成功')
  await backend.fail(SEND, { status: 500 })
  await entry.press('Enter')
  await expect(entry).toHaveValue('第二句')
  expect(await backend.calls(SEND)).toHaveLength(2)
})

test('picked goods and a picked order are sent as cards that lead to them', async ({ app, page }) => {
  for (const [kind, title, card, address] of [
    ['商品', '我的浏览', /￥/, '/pages/goods/index?id=1001'],
    ['订单', '我的订单', /订单号/, /order\/detail\?id=\d+/],
  ] as const) {
    await button(app.top, '更多工具').click()
    await button(app.top, kind).click()
    await app.top.getByRole('dialog', { name: title }).getByRole('button', { name: card }).first().click()
    await expect(app.top.getByRole('dialog')).toHaveCount(0)
    await rows(app.top).last().getByRole('button', { name: card }).click()
    await expect(page).toHaveURL(address)
    await page.goBack()
  }
})

test('a cut connection says so, and brings what was said meanwhile when it is back', async ({ app, backend }) => {
  await backend.control('setPushOnline', { online: false })
  await expect(app.top.getByRole('heading')).toHaveText('会话重连中')
  await button(app.top, '表情').click()
  await expect(app.toast).toHaveText('您已掉线！请返回重试')
  await app.top.getByRole('textbox').fill('还在吗')
  await button(app.top, '发送').click()
  await expect(app.top.getByRole('textbox')).toHaveValue('')

  await backend.expireTokens()
  await backend.control('setPushOnline', { online: true })
  await expect(app.top.getByRole('heading')).toHaveText('连接客服成功', { timeout: 40_000 })
  await expect(rows(app.top).filter({ hasText: '还在吗' })).toHaveCount(1)
})
