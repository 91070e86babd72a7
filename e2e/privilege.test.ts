import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { cashierOn } from './support/cashier'
import { expect, test } from './support/test'

const SHOP = '/pages/active/privilege'
const PASSWORD = /^\w{4}-\w{4}-\w{4}$/
/** From neither of the two hosts. */
const NO_ANSWER = { status: 0, times: 2 }

const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name, exact: true })
const heading = (scope: Locator, name: string) => scope.getByRole('heading', { name, exact: true })
const text = (scope: Locator, words: string) => scope.getByText(words, { exact: true })

test('from the home page to a card secret that outlasts a restart', async ({ app, page }) => {
  test.slow()
  const { top } = app
  await app.signIn()
  await app.open()
  await button(top, '权益中心').click()
  await expect(heading(top, '视频会员')).toBeVisible()
  await expectAccessible(page)
  await button(top, /^星澜视频/).click()
  await expect(text(top, '编号:Q401001')).toBeVisible()
  await expectAccessible(page)
  await button(top, '提取卡密').first().click()

  for (const words of ['官方价￥9.9', '立省5', '卡密质保：购买后 72 小时']) await expect(text(top, words)).toBeVisible()
  await expect(text(top, '￥4.9')).toHaveCount(2)
  await expectAccessible(page)
  await button(top, '明细').click()
  const sheet = top.getByRole('dialog', { name: '结算明细' })
  await expect(sheet).toContainText('会员折扣-￥5')
  await button(sheet, '立即支付').click()

  const cashier = cashierOn(page, top)
  await cashier.choose(/^余额支付/)
  await cashier.payFromWallet()
  await expect(heading(top, '支付成功!')).toBeVisible()
  await expect(text(top, '卡号:')).toBeVisible()
  const password = await top.getByText(PASSWORD).innerText()
  await expectAccessible(page)
  await button(top, '复制卡密').click()
  await expect(app.toast).toHaveText('已复制')

  await button(top, '查看订单').click()
  await button(top, /^星澜视频 会员周卡/)
    .first()
    .click()
  await expect(heading(top, '订单详情')).toBeVisible()
  await page.reload()
  await expect(text(top, password)).toBeVisible()
  await expectAccessible(page)
})

test('a search is trimmed and remembered, and a lost line is not "nothing found"', async ({ app, backend, page }) => {
  const { top } = app
  const search = async (keyword: string) => {
    await top.getByRole('searchbox').fill(keyword)
    await button(top, '搜索').click()
  }
  await app.open(`${SHOP}/index`)
  await button(top, '搜特权').click()
  await search('  回声音乐 ')
  await expect(button(top, /^回声音乐/)).toContainText('无损音质畅听')
  await expectAccessible(page)

  await top.getByRole('searchbox').fill('回')
  await expect(heading(top, '特权')).toBeVisible()
  await page.keyboard.press('Backspace')
  await expect(heading(top, '搜索历史')).toBeVisible()

  await page.reload()
  await expect(button(top, '回声音乐')).toBeVisible()
  expect(await app.getStorage('privilege_search_history_v1')).toEqual(['回声音乐'])
  await backend.fail('/rights/category/search', NO_ANSWER)
  await search('没有这个')
  await button(top, '重新加载').click()
  await expect(text(top, '未找到相关特权')).toBeVisible()

  await button(top, '清空搜索内容').click()
  await button(top, '删除搜索历史').click()
  await button(top, '确定').click()
  await expect(heading(top, '搜索历史')).toBeHidden()
  expect(await app.getStorage('privilege_search_history_v1')).toEqual([])
})

test('two hundred goods can all be reached, and are as they were after a look at the last', async ({ app, page }) => {
  const { top } = app
  const rows = top.getByRole('listitem')
  await app.signIn()
  await app.open(`${SHOP}/detail?categoryId=435`)
  await rows.first().waitFor()
  expect(await rows.count()).toBeLessThan(200)
  await expect(async () => {
    await app.scrollToEnd()
    await expect(rows).toHaveCount(200, { timeout: 100 })
  }).toPass()

  await rows.last().getByRole('button').click()
  await expect(heading(top, '权益商品')).toBeHidden()
  await page.goBack()
  await expect(rows.last()).toBeInViewport()
  const last = await rows.last().innerText()
  await button(top, '价格，从低到高').click()
  await expect(rows.last()).not.toHaveText(last)
  await expect(rows).toHaveCount(200)
})

test('the rail and the pane follow each other', async ({ app, page }) => {
  const { top } = app
  await app.open(`${SHOP}/index`)
  await button(top, '游戏点卡').click()
  await expect(button(top, /^疾风车队/)).toBeInViewport()
  await expect(button(top, '游戏点卡')).toHaveAttribute('aria-current', 'true')
  await button(top, /^云岛游戏/).hover()
  await expect(async () => {
    await page.mouse.wheel(0, 200)
    await page.mouse.wheel(0, -5000)
    await expect(button(top, '视频会员')).toHaveAttribute('aria-current', 'true', { timeout: 1000 })
  }).toPass()
})

test('the orders page on, a tab outruns a slow one, and an unpaid order is cancelled', async ({
  app,
  backend,
  page,
}) => {
  const { top } = app
  const cards = top.getByRole('article')
  await app.signIn()
  await app.open(`${SHOP}/order-list`)
  await expect(cards).toHaveCount(10)
  await expectAccessible(page)
  await app.scrollToEnd()
  await expect(text(top, '没有更多了')).toBeVisible()
  await expect(cards).toHaveCount(12)

  await backend.fail('/rights/order/page', { delayMs: 1000 })
  const slowAnswer = page.waitForResponse(/orderStatus=100/)
  await top.getByRole('tab', { name: '充值成功' }).click()
  await top.getByRole('tab', { name: '待支付' }).click()
  await slowAnswer
  await expect(cards).toContainText(['待支付', '已提交，等待审核'])

  await backend.fail('/rights/order/cancel-order', { answer: { code: 500, msg: '系统繁忙' } })
  for (const outcome of ['系统繁忙', '已取消']) {
    await button(top, '取消订单').click()
    await app.dialog.getByRole('button').last().click()
    await expect(app.toast).toHaveText(outcome)
  }
  await expect(cards).toHaveCount(1)
  await cards.click()
  await expect(top.getByText('付款金额')).toBeVisible()
  await button(top, '再来一单').click()
  await expect(heading(top, '茶屿 20元代金券')).toBeVisible()
})

test('a secret that is only a picture shows on the order detail', async ({ app }) => {
  await app.signIn()
  await app.open(`${SHOP}/order-detail?id=41008`)
  await expect(app.top.getByRole('img', { name: '兑换图片' })).not.toHaveJSProperty('naturalWidth', 0)
  await expect(button(app.top, '保存图片')).toBeVisible()
})

test('a recharge that fails is refunded, and its detail says so', async ({ app, backend, page }) => {
  const { top } = app
  await app.signIn()
  await app.open(`${SHOP}/detail?categoryId=403`)
  await button(top, '立即购买').first().click()
  await expect(button(top, '请先输入充值账号')).toBeDisabled()
  await top.getByPlaceholder('请输入充值账号').fill('13900001111')
  await button(top, '立即支付').click()
  const cashier = cashierOn(page, top)
  await cashier.choose(/^余额支付/)
  await cashier.payFromWallet()
  await expect(text(top, '13900001111')).toBeVisible()
  await expect(heading(top, '我的卡密')).toBeHidden()

  await backend.stepTime(60_000)
  await button(top, '查看订单').click()
  await button(top, /充值账号：13900001111/).click()
  await expect(heading(top, '已退款')).toBeVisible()
  await expect(text(top, '现金 ¥16.8，算力 0')).toBeVisible()
})

test('a new proof that got no answer is not called submitted', async ({ app, backend, page }) => {
  const replaceProof = async () => {
    for (const name of ['修改截图', /相册/, '苹果', '完成']) await page.getByRole('button', { name }).click()
  }
  await app.signIn()
  await app.open(`${SHOP}/order-detail?id=41011`)
  await backend.fail('/pay/order/personal-qr/submit-proof', { status: 0 })
  await replaceProof()
  await expect(app.toast).toHaveText('提交失败，请稍后重试')
  await replaceProof()
  await expect(app.toast).toHaveText('已重新提交，等待审核')
})
