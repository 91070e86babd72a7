import { beforeEach, expect, test, vi } from 'vitest'
import { drawn, loadPages } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { deliveryAfterSale } from '@/tamsel/api/trade/after-sale'
import { PROMOTION_TYPE } from '@/tamsel/mall/codes'
import { redirect } from '@/tamsel/router'
import PriceRows from './components/confirm/price-rows.vue'
import RefundSum from './components/refund-sum.vue'

vi.mock('@/tamsel/router', async original => ({ ...(await original()), redirect: vi.fn() }))

const backend = useStandIn()
const openPage = await loadPages(backend, '/pages/order/confirm', '/pages/order/aftersale/list')
beforeEach(() => backend.signIn())

async function openConfirmation() {
  const items = [
    { skuId: 100101, count: 1 },
    { skuId: 64303, count: 3 },
  ]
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
  await page.tap('提交订单')
  page.cover()
  await backend.settled()
  expect(await backend.calls('/trade/order/create')).toHaveLength(1)
  expect(redirect).not.toHaveBeenCalled()
})

test.each([
  [4000, '￥25.00+15算力按原支付方式退回'],
  [1000, '￥10.00按原支付方式退回'],
])('%i fen of an order of 4000 come back as %s', (fen, text) => {
  const paymentDetail = { channelPrice: 2500, computeDeductPrice: 1500, computeAmount: '15', beanDeductPrice: 0 }
  const { text: drawnText } = drawn(RefundSum, { fen, order: { payPrice: 4000, paymentDetail } })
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
