import { beforeEach, expect, test, vi } from 'vitest'
import { drawn, loadPages } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { cancelAfterSale, deliveryAfterSale } from '@/tamsel/api/trade/after-sale'
import { deleteOrder } from '@/tamsel/api/trade/order'
import { PROMOTION_TYPE } from '@/tamsel/mall/codes'
import { back, redirect } from '@/tamsel/router'
import PriceRows from './components/confirm/price-rows.vue'
import OrderPrices from './components/detail/order-prices.vue'
import RefundSum from './components/refund-sum.vue'

vi.mock('@/tamsel/router', async original => ({ ...(await original()), redirect: vi.fn(), back: vi.fn() }))

const backend = useStandIn()
const openPage = await loadPages(
  backend,
  '/pages/order/confirm',
  '/pages/order/detail',
  '/pages/order/aftersale/apply',
  '/pages/order/aftersale/detail',
  '/pages/order/aftersale/list',
)
beforeEach(() => backend.signIn())

async function openConfirmation(
  items = [
    { skuId: 100101, count: 1 },
    { skuId: 64303, count: 3 },
  ],
) {
  return openPage(`/pages/order/confirm?data=${encodeURIComponent(JSON.stringify({ items }))}`)
}

test('the order to confirm counts its pieces, not its lines', async () => {
  expect((await openConfirmation()).text()).toContain('共4件')
})

test('each reduction of the price stands under its own name', () => {
  const price = { totalPrice: 9900, couponPrice: 500, discountPrice: 300, vipPrice: 200, payPrice: 8900 }
  const settlement = { type: PROMOTION_TYPE.NORMAL.type, items: [], price }
  const { text } = drawn(PriceRows, { settlement, payload: { couponId: 701 }, computeRates: [], hasFreight: false })
  expect(text().replace(/\s/g, '')).toMatch(/优惠券-￥5\.00.*活动优惠-￥3\.00.*会员优惠-￥2\.00.*合计：￥89\.00/)
})

test('a buyer who has gone elsewhere meanwhile is not taken to the cashier', async () => {
  const page = await openConfirmation()
  await backend.fail('/trade/order/create', { delayMs: 500 })
  await page.tap('提交订单')
  await vi.waitFor(async () => expect(await backend.calls('/trade/order/create')).toHaveLength(1))
  page.cover()
  await backend.settled()
  expect(redirect).not.toHaveBeenCalled()
})

test.each([
  [4000, '￥25.00+15算力按原支付方式退回'],
  [1000, '￥10.00按原支付方式退回'],
])('%i fen of an order of 4000 come back as %s', (fen, text) => {
  const paymentDetail = { channelPrice: 2500, computeDeductPrice: 1500, computeAmount: '15', beanDeductPrice: 0 }
  const { text: drawnText } = drawn(RefundSum, { fen, order: { payPrice: 4000, payOrder: {}, paymentDetail } })
  expect(drawnText().replace(/\s/g, '')).toBe(text)
})

test('an after-sale is found under its state, wherever that has come to', async () => {
  const page = await openPage('/pages/order/aftersale/list')
  async function under(tab: string) {
    await page.tap(tab)
    await backend.settled()
    return page.text()
  }
  await granted(deliveryAfterSale({ id: 21002, logisticsId: 2, logisticsNo: 'SH1' }))
  expect(await under('处理中')).toContain('待商家收货')
  await backend.control('decideAfterSale', { agrees: false })
  expect(await under('已拒绝')).toContain('商家拒收')
})

async function shownAgain(page: Awaited<ReturnType<typeof openPage>>) {
  page.cover()
  page.uncover()
  await backend.settled()
  return page.text()
}

test('how an order was paid stays on screen when it cannot be read again', async () => {
  const page = await openPage('/pages/order/detail?id=20009')
  const payment = /支付方式：算力\+支付宝.*权益抵扣[\d.]+算力/
  expect(page.text()).toMatch(payment)
  await backend.fail('/pay/order/get')
  expect(await shownAgain(page)).toMatch(payment)
})

test('money that was partly paid in compute is not promised back whole when its pay order cannot be read', async () => {
  const path = '/pages/order/aftersale/apply?orderId=20009&itemId=2000901'
  expect((await openPage(path)).text()).toMatch(/退款金额\s*￥[\d.]+\s*\+\s*[\d.]+算力/)
  await backend.fail('/pay/order/get')
  expect((await openPage(path)).text()).toMatch(/退款金额\s*按原支付方式退回/)
})

test('an order that is gone when its page shows again says so before the page closes', async () => {
  const page = await openPage('/pages/order/detail?id=20006')
  await granted(deleteOrder(20006))
  await shownAgain(page)
  expect([backend.toast(), vi.mocked(back).mock.calls.length]).toEqual(['订单不存在', 1])
})

test('an after-sale that ended without a refund does not say that money has come back', async () => {
  const url = '/pages/order/aftersale/detail?id=21002'
  expect((await openPage(url)).text()).toContain('按原支付方式退回')
  await granted(cancelAfterSale(21002))
  expect((await openPage(url)).text()).not.toContain('退回')
})

test('a confirmation that was left open overnight shows the total of today', async () => {
  const page = await openConfirmation([{ skuId: 104601, count: 1 }])
  expect(page.text()).toContain('合计：￥81.90')
  await backend.stepTime(10 * 3_600_000)
  expect(await shownAgain(page)).toContain('合计：￥95.00')
})

test('an order that has been placed names each reduction with its own amount', () => {
  const reductions = { couponPrice: 600, pointPrice: 450, discountPrice: 350, vipPrice: 100 }
  const paymentDetail = { isComboPay: false, beanDeductPrice: 0 }
  const order = { totalPrice: 9900, deliveryPrice: 0, payPrice: 8400, refundPrice: 0, ...reductions, paymentDetail }
  const { text } = drawn(OrderPrices, { order })
  expect(text().replace(/\s/g, '')).toMatch(/优惠劵金额-¥6\.00.*积分抵扣-¥4\.50.*活动优惠¥3\.50.*会员优惠-¥1\.00/)
})
