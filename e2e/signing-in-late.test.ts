// A link or a restart can open a member's page for a visitor, who then signs in over it.
import { signInByPassword } from './support/login-page'
import { signInOver } from './support/login-popup'
import { phoneField, tap } from './support/recharge'
import { watchRequests } from './support/requests'
import { expect, test } from './support/test'

const ITEMS = [{ skuId: 102001, count: 1 }]
const CHECKOUT = `/pages/order/confirm?data=${encodeURIComponent(JSON.stringify({ items: ITEMS }))}`

for (const [name, address, text] of [
  ['the order list', '/pages/order/list?type=0', '继续支付'],
  ['an order', '/pages/order/detail?id=20009', '商家正在备货'],
  ['the address book', '/pages/user/address/list', '林知夏'],
  ['the checkout', CHECKOUT, '提交订单'],
] as const) {
  test(`${name} fills once the visitor has signed in`, async ({ app }) => {
    await app.open(address)
    await signInOver(app.top)
    await expect(app.top).toContainText(text)
  })
}

test('the cashier finds its order once the visitor has signed in', async ({ app, backend }) => {
  const draft = { items: ITEMS, deliveryType: 1, addressId: 601 }
  const { payOrderId } = await backend.control<{ payOrderId: number }>('placeOrder', draft)
  await app.open(`/pages/pay/index?id=${payOrderId}`)
  await signInOver(app.top)
  await expect(app.top.getByRole('button', { name: '立即支付' })).toBeEnabled()
  await expect(app.top).not.toContainText('未查询到支付单')
})

test('the cashier finds a benefit checkout once the visitor has signed in', async ({ app, backend }) => {
  const { checkoutId } = await backend.control<{ checkoutId: number }>('createBenefitCheckout')
  await app.open(`/pages/pay/index?orderType=benefit&checkoutId=${checkoutId}`)
  await signInOver(app.top)
  await expect(app.top).toContainText('选择支付方式')
})

test('a visitor’s number and its package are still there once they have signed in', async ({ app }) => {
  await app.open('/pages/recharge/index')
  await phoneField(app.top).fill('13900139000')
  await tap(app.top, '100元，9.5折')
  await tap(app.top, '登录后充值')
  await signInOver(app.top)
  await expect(app.top).toContainText('已选面额100元')
  await expect(phoneField(app.top)).toHaveValue('13900139000')
})

test('a visitor’s picture idea is still there after the login page', async ({ app }) => {
  const prompt = app.top.getByRole('textbox', { name: '提示词' })
  await app.open('/pages/ai-create/index?feature=image')
  await prompt.fill('雨后的石板路')
  await tap(app.top, '立即生成')
  await signInByPassword(app.top)
  await expect(prompt).toHaveValue('雨后的石板路')
})

test('a visitor who closes the login popup over the orders is offered it again', async ({ app }) => {
  await app.open('/pages/order/list')
  await app.top.getByRole('button', { name: '关闭' }).click()
  await expect(app.top).toContainText('登录后查看订单')
  await app.top.getByRole('button', { name: '去登录' }).click()
  await expect(app.top.getByRole('dialog', { name: '短信登录' })).toBeVisible()
})

test.describe('when the session ends and another member signs in over the page', () => {
  const OTHER_MOBILE = '13800000002'

  test('the checkout keeps neither address nor remark of the first', async ({ app, backend }) => {
    await app.signIn()
    await app.open(CHECKOUT)
    await expect(app.top).toContainText('林知夏')
    await app.top.getByLabel('订单备注').fill('放门口')

    await backend.expireTokens(true)
    await app.top.getByRole('button', { name: '提交订单' }).click()
    await signInOver(app.top, OTHER_MOBILE)

    await expect(app.top.getByLabel('订单备注')).toHaveValue('')
    await expect(app.top).not.toContainText('林知夏')
  })

  test("the cashier no longer offers the first one's order", async ({ app, backend }) => {
    const { id } = await backend.control<{ id: number }>('createPayOrder')
    await app.signIn()
    await app.open(`/pages/pay/index?id=${id}`)
    await expect(app.top).toContainText('选择支付方式')

    await backend.expireTokens(true)
    await app.top.getByRole('button', { name: '立即支付' }).click()
    await signInOver(app.top, OTHER_MOBILE)

    await expect(app.top).toContainText('未查询到支付单')
    await expect(app.top).not.toContainText('选择支付方式')
  })

  test('a half-written address is gone', async ({ app, backend }) => {
    await app.signIn()
    await app.open('/pages/user/address/edit')
    await app.top.getByLabel('收货人').fill('张三')

    await backend.expireTokens(true)
    await app.go('/pages/order/list')
    await signInOver(app.top, OTHER_MOBILE)
    await expect(app.top).not.toContainText('登录后查看订单')
    await app.top.getByRole('button', { name: '返回' }).click()

    await expect(app.top.getByLabel('收货人')).toHaveValue('')
    await expect(app.top.getByRole('alert')).toHaveCount(0)
  })
})

test.describe('when the session ends and the same member signs in again', () => {
  test('the top-up is still there to be paid, also after a reload', async ({ app, backend, page }) => {
    const requests = watchRequests(page)
    async function submitWithEndedSession() {
      // A read that is still on its way would ask for the login before the tap does.
      await requests.atRest(300)
      await backend.expireTokens(true)
      await tap(app.top, '提交订单')
    }
    await app.signIn()
    await app.open('/pages/recharge/index')
    await phoneField(app.top).fill('13900139000')
    for (const name of ['50元，9.5折', '下一步', '知道了，立即支付', '直接充值']) await tap(app.top, name)
    await expect(app.top).toContainText('合计 ￥47.5')

    await submitWithEndedSession()
    await signInOver(app.top)
    await expect(app.top).toContainText('13900139000')

    await submitWithEndedSession()
    await app.top.getByRole('dialog', { name: '短信登录' }).waitFor()
    await page.reload()
    await tap(app.top, '去登录')
    await signInOver(app.top)
    await expect(app.top).toContainText('合计 ￥47.5')
    await tap(app.top, '提交订单')
    await expect(app.top).toContainText('选择支付方式')
    expect((await backend.calls('/recharge/order/create')).at(-1)?.body).toMatchObject({
      rechargeAccount: '13900139000',
    })
  })

  test('a half-written address and a chosen way to pay are still there', async ({ app, backend }) => {
    const { id } = await backend.control<{ id: number }>('createPayOrder')
    await app.signIn()
    await app.open(`/pages/pay/index?id=${id}`)
    await app.top.getByRole('radio', { name: /^模拟支付/ }).click()
    await backend.expireTokens(true)
    await app.top.getByRole('button', { name: '立即支付' }).click()
    await signInOver(app.top)
    await expect(app.top.getByRole('dialog')).toHaveCount(0)
    await expect(app.top.getByRole('radio', { name: /^模拟支付/ })).toBeChecked()

    await app.go('/pages/user/address/edit')
    await app.top.getByLabel('收货人').fill('张三')
    await backend.expireTokens(true)
    await app.go('/pages/order/list')
    await signInOver(app.top)
    await expect(app.top).not.toContainText('登录后查看订单')
    await app.top.getByRole('button', { name: '返回' }).click()
    await expect(app.top.getByLabel('收货人')).toHaveValue('张三')
  })

  test('a password can be typed over the cashier, which asks for their payment no more', async ({
    app,
    backend,
    page,
  }) => {
    const { id } = await backend.control<{ id: number }>('createPayOrder')
    const asked = async () => (await backend.calls('/pay/order/get')).length
    await app.signIn()
    await app.open(`/pages/pay/index?id=${id}`)
    await app.top.getByRole('radio', { name: /^支付宝个人/ }).click()
    // By now it asks whether the transfer has arrived.
    await expect.poll(asked).toBeGreaterThan(1)
    await backend.expireTokens(true)
    await app.top.getByRole('dialog', { name: '短信登录' }).waitFor()
    await tap(app.top, '账号登录')
    await app.top.getByLabel('密码').fill('voltara')
    const before = await asked()
    await page.waitForTimeout(4500)
    await expect(app.top.getByLabel('密码')).toHaveValue('voltara')
    expect(await asked()).toBe(before)

    await app.top.getByRole('dialog').getByRole('button', { name: '关闭' }).click()
    await page.waitForTimeout(2500)
    await expect(app.top.getByRole('dialog')).toHaveCount(0)
  })
})
