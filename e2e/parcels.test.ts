/*
 * Walks the express parcel form from addresses to paid orders, with app, page and backend coming
 * from the shared test fixtures. Every test starts signed in, on the form behind 快递. fillIn,
 * pickTime, the request for quotes and an order button follow in that order, then orderNext or the
 * cashier settles the payment. State saved by earlier steps matters later on, since the tests
 * reopen, reload or step back through pages and check that a paid recipient stays paid.
 */
import type { Locator, Page } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { cashierOn } from './support/cashier'
import { replaceProof } from './support/proof'
import { expect, test } from './support/test'

/**
 * Playwright ignores exact when the name is a RegExp, so patterns need their own ^ or $, while a
 * plain string has to match the whole name.
 */
const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name, exact: true })
const recipient = (top: Locator, position: number) => top.getByRole('article', { name: `收件人${position}` })
const quotes = (top: Locator) => top.getByRole('region', { name: /的报价$/ })

/**
 * Picks the sender, ticks the addresses and gives each recipient its goods. The count in the
 * confirm button, 确定(3) for three names, holds the flow back until each tap has registered.
 * Recipients are numbered from 1 in the order of names, hence position + 1 over the zero-based
 * keys.
 */
async function fillIn(top: Locator, names: string[]) {
  await button(top, /选择寄件人/).click()
  await button(top, /林知夏/).click()
  await button(top, /^添加收件人/).click()
  for (const name of names) await button(top, `选择${name}的地址`).click()
  await button(top, `确定(${names.length})`).click()
  for (const position of names.keys()) {
    await button(recipient(top, position + 1), /^寄件物品/).click()
    await button(top, '书籍').click()
    await button(top, '确认物品信息').click()
    await expect(recipient(top, position + 1)).toContainText('书籍 · 1kg · 1件')
  }
}

async function pickTime(top: Locator) {
  await button(top, /^期望上门时间/).click()
  await top.getByRole('radio', { name: '明天 09:00-11:00' }).click()
}

/**
 * Returns once 继续寄件 shows and leaves that tap to the caller, because one test restarts the App at
 * this point instead.
 */
async function pay(page: Page, top: Locator) {
  const cashier = cashierOn(page, top)
  await cashier.choose(/^余额支付/)
  await cashier.payFromWallet()
  await expect(button(top, '继续寄件')).toBeVisible()
}

async function orderNext(page: Page, top: Locator) {
  await button(top, '逐单下单').click()
  // Several recipients can offer this button at once, and a click on more than one match throws,
  // so first() takes the topmost.
  await button(top, '去下单').first().click()
  await pay(page, top)
}

test.beforeEach(async ({ app }) => {
  await app.signIn()
  await app.open()
  await button(app.top, '快递').click()
})

test('three recipients, one refused and corrected, paid one by one across a restart', async ({ app, page }) => {
  test.slow()
  const { top } = app
  // The form reports one gap at a time: the sender first, then, once addresses and goods are
  // filled in, the missing pick-up time under the recipient's name.
  await button(top, '获取报价').click()
  await expect(app.toast).toHaveText('请先选择完整的寄件人地址')
  await fillIn(top, ['林先生', '央金', '周予安'])
  await button(top, '获取报价').click()
  await expect(app.toast).toHaveText('收件人1 · 林先生：请先选择完整的期望上门时间')
  await pickTime(top)
  await button(top, '获取报价').click()
  await expect(app.toast).toHaveText('部分地址报价失败，请检查对应收件信息后重试')
  await expect(recipient(top, 2).getByRole('alert')).toHaveText('受天气影响，拉萨市暂停收派')
  await expect(recipient(top, 2).getByRole('alert')).toBeInViewport()
  // One refusal does not discard the other two quotes of 11.60, but without the third there is no
  // total to show, hence ￥--.
  await expect(quotes(top)).toContainText(['本单预估￥11.60', '本单预估￥11.60'])
  await expect(top).toContainText('预估 ￥--')
  await expectAccessible(page)

  await button(recipient(top, 2), /央金/).click()
  await button(top, /沈小姐/).click()
  await button(top, '获取报价').click()
  await expect(quotes(top).nth(1).getByRole('radio')).toHaveText([/快递服务/])
  await expect(quotes(top).first()).toBeInViewport({ ratio: 1 })
  await button(quotes(top).first(), /^优惠券/).click()
  // The quote of 11.60 is under the 99 yuan this coupon asks for. The other one takes off 3.00,
  // which gives the 8.60 expected after payment.
  await expect(top.getByRole('radio', { name: /运费满99元可用/ })).toBeDisabled()
  await top.getByRole('radio', { name: /^寄件立减券/ }).click()
  await expect(quotes(top).first()).toContainText('已优惠￥3.00')
  await button(top, '逐单下单').click()
  await expect(app.toast).toHaveText('请先同意电子运单契约条款')
  await button(top, '《电子运单契约条款》').click()
  await button(top, '同意本条款').click()
  await orderNext(page, top)
  await expect(top).toContainText('￥8.60')

  // After the restart one quote region is expected, and each round of the loop requests quotes
  // again before it orders. The terms are not accepted a second time.
  await app.open('/pages/send/fastMail')
  await expect(recipient(top, 1)).toContainText('已支付')
  await expect(quotes(top)).toHaveCount(1)
  for (const position of [2, 3]) {
    await button(top, '获取报价').click()
    await orderNext(page, top)
    await button(top, '继续寄件').click()
    await expect(recipient(top, position)).toContainText('已支付')
  }

  await button(top, '再寄一单').click()
  await expect(top.getByText('共 1 个地址')).toBeVisible()
  await page.reload()
  await expect(top.getByText(/算力至高抵扣 30%/)).toBeVisible()
  await expect(button(top, /选择寄件人/)).toBeVisible()
})

test("a double tap on a recipient's bin spares the next one, who has moved up", async ({ app }) => {
  const { top } = app
  await button(top, /^添加收件人/).click()
  for (const name of ['林先生', '央金', '周予安']) await button(top, `选择${name}的地址`).click()
  await button(top, '确定(3)').click()
  // The first tap removes recipient 1 and renumbers the rest, so the second lands where the next
  // one's bin now is. Three addresses must become two; one would mean that the second tap deleted
  // as well.
  await button(top, '删除收件人1').dblclick()
  await expect(top.getByText('共 2 个地址')).toBeVisible()
})

test('the older pages under a payment cannot order a paid recipient again', async ({ app, backend, page }) => {
  const { top } = app
  await fillIn(top, ['林先生', '周予安'])
  await pickTime(top)
  await top.getByRole('checkbox', { name: '我已阅读并同意' }).click()
  await button(top, '获取报价').click()
  await orderNext(page, top)
  await button(top, '继续寄件').click()
  await button(top, '获取报价').click()
  await orderNext(page, top)
  await button(top, '继续寄件').click()
  await expect(button(top, '再寄一单')).toBeVisible()

  // Each paid order left a further copy of the form in the page stack, so two steps back show two
  // and then one, with no sender chosen and no dialog open. The step after the loop reaches the
  // page with 快递.
  for (const pagesLeft of [2, 1]) {
    await page.goBack()
    await expect(page.getByText('寄件须知')).toHaveCount(pagesLeft)
    await expect(button(top, /选择寄件人/)).toBeVisible()
    await expect(top.getByRole('dialog')).toBeHidden()
  }
  await page.goBack()
  await button(top, '快递').click()
  await expect(button(top, /选择寄件人/)).toBeVisible()
  // Two recipients were paid, so a third create call would mean that one of the older pages had
  // ordered again.
  expect(await backend.calls('/express/order/create')).toHaveLength(2)
})

test('a recipient paid by QR code waits for the review, and the proof can be replaced', async ({
  app,
  backend,
  page,
}) => {
  const { top } = app
  await fillIn(top, ['林先生'])
  await pickTime(top)
  await top.getByRole('checkbox', { name: '我已阅读并同意' }).click()
  await button(top, '获取报价').click()
  await button(top, '立即下单').click()
  const cashier = cashierOn(page, top)
  await cashier.choose(/^支付宝个人/)
  await cashier.sendProof()
  // Makes sure that the proof has arrived before the App is reopened, which could otherwise cut
  // the request off.
  await expect.poll(() => backend.calls('/pay/order/personal-qr/submit-proof')).toHaveLength(1)

  await app.open('/pages/send/fastMail')
  await button(top, '查看/修改凭证').click()
  await expect(top.getByRole('dialog', { name: '付款凭证' })).toContainText('¥11.60')
  await expectAccessible(page)
  await replaceProof(page, top)
  await expect(app.toast).toHaveText('已重新提交，等待审核')
  await expect(top.getByRole('dialog', { name: '付款凭证' })).toContainText('已提交，等待审核')
  await backend.control('approveProof')
  await page.reload()
  await expect(recipient(top, 1)).toContainText('已支付')
  await expect(button(top, '再寄一单')).toBeVisible()
})
