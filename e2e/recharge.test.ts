// Topping up, from the recharge centre to the cashier.
import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { cashierOn } from './support/cashier'
import { button, phoneField, tap } from './support/recharge'
import { expect, test } from './support/test'

const CENTRE = '/pages/recharge/index'
const GO_ON = '知道了，立即支付'

test('a visitor sees the prices, can retry a failed load, and is asked to sign in', async ({ app, backend, page }) => {
  await backend.fail('/recharge/product/list', { status: 0, times: 99 })
  await app.open(`${CENTRE}?type=1`)
  await expect(app.top).toContainText(/缴费单位加载失败.*套餐加载失败/s)
  await expect(app.top).not.toContainText('暂无')
  await backend.mend()
  await tap(app.top, '重新加载')
  await expect(button(app.top, '200元，9.5折')).toHaveAttribute('aria-pressed', 'true')
  await expect(button(app.top, '登录后充值')).toBeEnabled()
  await tap(app.top, '常用户号')
  await expect(page).toHaveURL(/\/pages\/index\/login\?from=%2Fpages%2Frecharge%2Findex&type=1$/)
})

test('only the backend’s own refusal reads as nothing on sale', async ({ app, backend }) => {
  await backend.fail('/recharge/product/list', { status: 0, times: 99 })
  await app.open(CENTRE)
  await expect(app.top).toContainText('套餐加载失败')
  await backend.mend()
  await backend.fail('/recharge/product/list', { answer: { code: 9, msg: '话费充值维护中' } })
  await tap(app.top, '重新加载')
  await expect(app.top).toContainText('暂无可用套餐')
})

test('regions that did not arrive are asked for again, and cannot be confirmed meanwhile', async ({ app, backend }) => {
  const picker = app.top.getByRole('dialog', { name: '选择充值地区' })
  await backend.fail('/system/area/tree', { status: 0, times: 99 })
  await app.open(`${CENTRE}?type=1`)
  await tap(app.top, /^充值地区/)
  await expect(picker).toContainText('地区加载失败')
  await expect(button(picker, '确定')).toBeDisabled()
  await backend.mend()
  await tap(picker, '重新加载')
  await tap(picker, '确定')
  await expect(button(app.top, /^充值地区/)).toContainText('北京')
})

test('the service button lies on no text, and gives way to a field', async ({ app }) => {
  const { top } = app
  const service = button(top, '在线客服')
  const edgesOf = (target: Locator) => target.evaluate(element => element.getBoundingClientRect())
  await app.open(CENTRE)
  const { left } = await edgesOf(service)
  for (const text of ['按需充值 · 优惠透明', '售价 ¥475.00', '0–24小时', /^3\. 订单显示/]) {
    expect((await edgesOf(top.getByText(text))).right).toBeLessThan(left)
  }

  await phoneField(top).focus()
  await expect(service).toBeHidden()
  await phoneField(top).blur()
  await expect(service).toBeVisible()
})

test.describe('a member', () => {
  test.beforeEach(({ app }) => app.signIn())

  test('tops up a phone once, however fast the taps', async ({ app, backend, page }) => {
    const { top } = app
    await backend.control('assets', { balance: 10_000 })
    await app.open()
    await tap(top, /^充值/)
    await phoneField(top).fill('139 0013 8000')
    // The full field takes no "8" until the "9" has been deleted.
    for (const key of [...Array(8).fill('ArrowLeft'), '8', 'Backspace', '8']) await page.keyboard.press(key)
    await tap(top, '50元，9.5折')
    await expect(top).toContainText(/9.5折\s*50元\s*售价 ¥47.50/)
    await expectAccessible(page)

    await tap(top, '下一步')
    await expect(button(top, /^知道了，立即支付（\ds ）$/)).toBeDisabled()
    await tap(top, GO_ON)
    await tap(top, '验证并充值')
    await expect(app.toast).toHaveText('请输入手机号对应实名')
    await tap(top, '直接充值')
    await expect(top.getByText('合计')).toHaveText('合计 ￥47.5')
    await expectAccessible(page)

    await button(top, '提交订单').dblclick()
    await expect(page).toHaveURL(/\/pages\/pay\/index\?id=\d+&orderType=1&rechargeOrderId=\d+$/)
    expect(await backend.calls('/recharge/order/create')).toHaveLength(1)
    const cashier = cashierOn(page, top)
    await cashier.choose(/^余额支付/)
    await cashier.payFromWallet()
    await tap(top, '查看订单')
    await expect(top.getByRole('article').first()).toContainText(/充值中.*138\*{4}8000/s)
    expect(await backend.control('assets')).toMatchObject({ balance: 10_000 - 4750 })
  })

  test('is led through the electricity form, which remembers the account', async ({ app, page }) => {
    const { top } = app
    const account = top.getByPlaceholder('请输入缴费户号')
    async function expectRefusal(text: string) {
      await tap(top, '下一步')
      await expect(app.toast).toHaveText(text)
    }
    await app.open(CENTRE)
    await top.getByRole('tab', { name: '电费充值' }).click()
    await tap(top, '南方电网')
    await expectRefusal('请先选择充值地区')
    await tap(top, /^充值地区/)
    for (const name of ['河北省', '唐山市']) await top.getByRole('option', { name }).click()
    await tap(top, '确定')
    await expectRefusal('请先输入户号')
    await account.fill('0319004455')
    await expectRefusal('请先输入校验码')
    await top.getByLabel('户主校验码').fill('08152')
    await expectRefusal('请先输入6位校验码')
    await top.getByLabel('户主校验码').fill('08152X')
    await tap(top, /^缴费类型/)
    await top.getByRole('radio', { name: '店铺' }).click()
    await expectAccessible(page)

    await tap(top, '下一步')
    await tap(top, GO_ON)
    await expect(top).toContainText(/电费户号\s*0319004455.*南方电网.*河北省-唐山市-路南区/s)
    await tap(top, '提交订单')
    await expect(page).toHaveURL(/orderType=2/)

    await app.open(`${CENTRE}?type=1`)
    await tap(top, '历史户号')
    await tap(top, '0319004455 河北省 · 唐山市 · 南方电网 · 店铺')
    await expect(account).toHaveValue('0319004455')
    await top.getByRole('tab', { name: '电费充值' }).click()
    await expect(account).toHaveValue('')
  })

  test('edits, deletes and picks saved numbers, and picks from the history', async ({ app, page }) => {
    const { top } = app
    const book = top.getByRole('dialog', { name: '常用号码' })
    const entry = (text: string) => book.getByRole('listitem').filter({ hasText: text })
    await app.open(CENTRE)
    await tap(top, '常用号码')
    await tap(entry('妈妈'), '编辑')
    await book.getByLabel('备注').fill('母亲')
    await tap(book, '保存修改')
    await expect(app.toast).toHaveText('已保存')
    await tap(entry('爸爸'), '删除')
    await tap(app.dialog, '确定')
    await expect(book.getByRole('listitem')).toHaveText([/母亲/])
    await expectAccessible(page)
    await tap(book, /母亲/)
    await expect(phoneField(top)).toHaveValue('13800006021')

    await tap(top, '历史号码')
    await tap(top, /^未备注 18900007742 上海市/)
    await expect(phoneField(top)).toHaveValue('18900007742')
  })

  test('is offered a coupon package, and a stale choice is dropped', async ({ app, page }) => {
    await app.setStorage('rechargeSelectedCoupon', { id: '7', orderAmount: 50 })
    await app.open('/pages/recharge/coupon-select?amount=50&returnMode=redirect')
    await expect(app.top).toContainText(/话费省钱包.*券 × 2张.*暂无可用优惠券.*暂无不可用优惠券/s)
    expect(await app.getStorage('rechargeSelectedCoupon')).toBeNull()
    await expectAccessible(page)
    await tap(app.top, '确认')
    await expect(app.top).toContainText('充值信息不完整，请返回重新选择')
    await expect(button(app.top, '提交订单')).toHaveCount(0)
  })

  test('sees a waiting payment turn into a cancelled one', async ({ app, backend, page }) => {
    await page.clock.install()
    const { id } = await backend.control<{ id: number }>('createPayOrder', { orderType: 2, expiresInMs: 600_000 })
    await app.open(`/pages/recharge/pay_result?id=${id}`)
    await expect(app.top).toContainText('等待支付，剩余')
    await backend.stepTime(600_000)
    await page.clock.fastForward(600_000)
    await expect(app.top).toContainText('支付超时，订单已取消')
    await expect(button(app.top, '重新充值')).toBeVisible()
    expect(await backend.calls('/pay/order/get')).toHaveLength(2)
  })

  test('is told of a payment ahead of the backend, but never against it', async ({ app, backend }) => {
    const { id } = await backend.control<{ id: number }>('createPayOrder', { orderType: 2, expiresInMs: 600_000 })
    const address = `/pages/recharge/pay_result?id=${id}&fg=1`
    await app.open(address)
    await expect(app.top).toContainText('支付成功')
    await backend.stepTime(600_000)
    await app.open(address)
    await expect(app.top).toContainText('支付超时，订单已取消')
  })
})
