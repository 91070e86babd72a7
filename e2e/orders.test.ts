import type { Locator } from '@playwright/test'
import { qrCodePath } from '../src/kit/drawing/qr-code'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const LIST = '/pages/order/list'
const PAGE_CALL = '/trade/order/page'
const DETAIL_CALL = '/trade/order/get-detail'
const BY_EXPRESS = { items: [{ skuId: 102001, count: 1 }], deliveryType: 1, addressId: 601 }
const GONE = { code: 1011000011, msg: '订单不存在' }

const detailOf = (id: number) => `/pages/order/detail?id=${id}`
const button = (scope: Locator, name: string) => scope.getByRole('button', { name, exact: true })
const cards = (top: Locator) => top.getByRole('article')
/** An order's number ends with its id. */
const numberOf = (id: number) => new RegExp(`订单编号 V\\d+${id}`)
const card = (top: Locator, id: number) => cards(top).filter({ hasText: numberOf(id) })
const heading = (top: Locator, name: string) => top.getByRole('heading', { name, exact: true })

async function loadAll(top: Locator) {
  await expect(async () => {
    await top.locator('.page-scroll').evaluate(scroller => scroller.scrollTo(0, 0))
    await top.getByText(/上拉加载更多|正在加载|没有更多了/).scrollIntoViewIfNeeded()
    await expect(top.getByText('没有更多了')).toBeVisible({ timeout: 1000 })
  }).toPass()
}

test.beforeEach(({ app }) => app.signIn())

test.describe('the order list', () => {
  test('offers the buttons of each state, five orders at a time', async ({ app, backend, page }) => {
    await app.open(LIST)
    await expect(cards(app.top)).toHaveCount(5)
    await loadAll(app.top)
    for (const [id, state, labels] of [
      [20012, '待付款', ['取消订单', '继续支付']],
      [20010, '待发货', ['拼团详情']],
      [20009, '待发货', ['查看详情']],
      [20008, '待收货', ['确认收货', '查看物流']],
      [20006, '已关闭', ['删除订单']],
      [20005, '待评价', ['查看物流', '评价']],
      [20003, '已完成', ['查看物流']],
    ] as const) {
      await expect(card(app.top, id)).toContainText(state)
      await expect(card(app.top, id).getByRole('button')).toHaveText([/订单编号/, ...labels])
    }
    await expectAccessible(page)
    const asked = (await backend.calls(PAGE_CALL)).map(({ query }) => query)
    expect(asked).toEqual(['1', '2', '3'].map(pageNo => ({ pageNo, pageSize: '5' })))
  })

  test('drops the late answer of a tab that was left', async ({ app, backend, page }) => {
    await app.open(`${LIST}?type=0`)
    await expect(cards(app.top)).toHaveText([numberOf(20012)])

    await backend.fail(PAGE_CALL, { delayMs: 1500 })
    const late = page.waitForResponse(/order\/page.*status=20/)
    await app.top.getByRole('tab', { name: '待收货' }).click()
    await expect.poll(() => backend.calls(PAGE_CALL)).toHaveLength(2)
    await app.top.getByRole('tab', { name: '待评价' }).click()
    await (await late).finished()
    await expect(cards(app.top)).toHaveText([20005, 20004].map(numberOf))
  })

  test('keeps a cancelled order under "待付款", and the next page skips none', async ({ app, backend }) => {
    for (let count = 0; count < 6; count++) await backend.control('placeOrder', BY_EXPRESS)
    await app.open(`${LIST}?type=0`)
    const first = cards(app.top).first()
    await button(first, '取消订单').click()
    await expect(app.dialog).toContainText('确定要取消订单吗?')
    await button(app.dialog, '取消').click()
    await button(first, '取消订单').click()
    expect(await backend.calls('/trade/order/cancel')).toEqual([])
    await button(app.dialog, '确定').click()
    await expect(first).toContainText(/已关闭.*删除订单/)

    await loadAll(app.top)
    await expect(cards(app.top)).toHaveText([/已关闭/, ...Array(6).fill(/待付款/)])
  })

  test('a received order leaves "待收货", unless the backend refuses', async ({ app, backend }) => {
    await app.open(`${LIST}?type=20`)
    await backend.fail('/trade/order/receive', { answer: { code: 500, msg: '系统繁忙' } })
    await button(card(app.top, 20008), '确认收货').click()
    await expect(app.dialog).toContainText('确认收货吗？')
    await button(app.dialog, '确定').click()
    await expect(app.toast).toHaveText('系统繁忙')
    await expect(card(app.top, 20008)).toContainText('待收货')

    await button(card(app.top, 20008), '确认收货').click()
    await button(app.dialog, '确定').click()
    await expect(cards(app.top)).toHaveText([numberOf(20007)])
  })

  test('after a deletion the next page skips no order', async ({ app }) => {
    await app.open(LIST)
    await button(card(app.top, 20012), '取消订单').click()
    await button(app.dialog, '确定').click()
    await button(card(app.top, 20012), '删除订单').click()
    await expect(app.dialog).toContainText('确定要删除订单吗?')
    await button(app.dialog, '确定').click()
    await expect(card(app.top, 20012)).toBeHidden()

    await loadAll(app.top)
    await expect(cards(app.top)).toHaveText(Array.from({ length: 11 }, (_, index) => numberOf(20011 - index)))
  })

  test('follows a change made on the detail', async ({ app, phone }) => {
    await app.open(`${LIST}?type=0`)
    await card(app.top, 20012).getByText('需付款').click()
    await expect(heading(app.top, '待付款')).toBeVisible()
    await button(app.top, '取消订单').click()
    await button(app.dialog, '确定').click()
    await expect(heading(app.top, '已关闭')).toBeVisible()
    await expect(app.top.getByRole('button', { name: /继续支付|删除订单|申请售后/ })).toHaveCount(0)

    await phone.pressBackKey()
    await expect(app.top.getByText('这里还没有订单')).toBeVisible()
  })

  test('that could not be read is not called empty', async ({ app, backend }) => {
    await backend.fail(PAGE_CALL, { status: 500 })
    await app.open(LIST)
    await button(app.top, '重新加载').click()
    await expect(cards(app.top)).toHaveCount(5)
  })
})

test.describe('the order detail', () => {
  test('follows an order from payment to receipt', async ({ app, backend, page, phone }) => {
    await app.open(detailOf(20009))
    await expect(heading(app.top, '待发货')).toBeVisible()
    await expect(app.top).toContainText(/林知夏.*支付方式：算力\+支付宝.*权益抵扣[\d.]+算力.*支付宝实付.*订单金额/)
    await expectAccessible(page)

    await backend.control('shipOrder', { id: 20009 })
    await phone.leaveAndReturn()
    await button(app.top, '确认收货').click()
    await button(app.dialog, '确定').click()
    await expect(heading(app.top, '待评价')).toBeVisible()
    await expect(button(app.top, '评价')).toBeVisible()
  })

  test('never draws its state across the see-through bar', async ({ app }) => {
    await app.open(detailOf(20011))
    const head = heading(app.top, '待自提').locator('../..')
    await expect(head).toHaveCSS('opacity', '1')
    await app.top.locator('.page-scroll').evaluate(scroller => scroller.scrollTo(0, 50))
    await expect(head).toHaveCSS('opacity', '0')
  })

  test('is found by the number of its pay order', async ({ app, backend }) => {
    const { id, payOrderNo } = await backend.control<{ id: number; payOrderNo: string }>('placeOrder', BY_EXPRESS)
    await app.open(`/pages/order/detail?payOrderNo=${payOrderNo}`)
    await expect(app.top).toContainText(new RegExp(`订单编号：V\\d+${id}.*支付方式：-.*需付款￥129.00`))
  })

  test('can be tried again without an answer, and does without the pay order', async ({ app, backend }) => {
    await backend.fail(DETAIL_CALL, { status: 500 })
    await backend.fail('/pay/order/get', { status: 500 })
    await app.open(detailOf(20009))
    await button(app.top, '重新加载').click()
    await expect(app.top).toContainText('支付方式：支付宝支付')
    await expect(app.top).not.toContainText('权益抵扣')
  })

  test('of a pickup shows its code and the way to the store', async ({ app, backend, page, phone }) => {
    await app.open(detailOf(20011))
    const ticket = app.top.getByRole('region', { name: '核销信息' })
    await expect(ticket).toContainText('每日：09:00 - 21:30')
    const code = await ticket.getByText(/^\s*\d{8}\s*$/).innerText()
    await expect(ticket.getByRole('img', { name: '核销二维码' }).locator('path')).toHaveAttribute(
      'd',
      qrCodePath(code.trim()).path,
    )
    await expect(app.top).not.toContainText('林知夏')
    await expectAccessible(page)

    await button(app.top, '查看位置').click()
    expect(await phone.calls('openUrl')).toEqual([expect.stringContaining('39.9968,116.4712')])

    await backend.fail('/trade/delivery/pick-up-store/get', { answer: { code: 0, data: { name: '新开门店' } } })
    await app.open(detailOf(20011))
    await expect(app.top).toContainText('新开门店')
    await button(app.top, '查看位置').click()
    await expect(app.toast).toHaveText('缺少经纬度信息无法查看地图!')
  })

  for (const [meanwhile, step] of [
    ['shows again', 'leaveAndReturn'],
    ['is left', 'pressBackKey'],
  ] as const) {
    test(`of a deleted order ends one page back, also when it ${meanwhile} before the refusal`, async ({
      app,
      backend,
      phone,
    }) => {
      await app.open('/pages/index/cart')
      await app.go(LIST)
      await backend.fail(DETAIL_CALL, { answer: GONE, delayMs: 2500, times: 9 })
      await button(card(app.top, 20009), '查看详情').click()
      await expect(heading(app.top, '订单详情')).toBeVisible()
      await expect(app.frame).toBeHidden()
      await phone[step]()
      await expect(app.toast).toHaveText('订单不存在')
      await expect(app.toast).toBeHidden()
      await expect(heading(app.top, '我的订单')).toBeVisible()
    })
  }
})
