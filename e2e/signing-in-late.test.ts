// A link or a restart can open a member's page for a visitor, who then signs in over it.
import { signInOver } from './support/login-popup'
import { expect, test } from './support/test'

const ITEMS = [{ skuId: 102001, count: 1 }]

for (const [name, address, text] of [
  ['the order list', '/pages/order/list?type=0', '继续支付'],
  ['an order', '/pages/order/detail?id=20009', '商家正在备货'],
  ['the address book', '/pages/user/address/list', '林知夏'],
  ['the checkout', `/pages/order/confirm?data=${encodeURIComponent(JSON.stringify({ items: ITEMS }))}`, '提交订单'],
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

test('a visitor who closes the login popup over the orders is offered it again', async ({ app }) => {
  await app.open('/pages/order/list')
  await app.top.getByRole('button', { name: '关闭' }).click()
  await expect(app.top).toContainText('登录后查看订单')
  await app.top.getByRole('button', { name: '去登录' }).click()
  await expect(app.top.getByRole('dialog', { name: '短信登录' })).toBeVisible()
})
