/*
 * Checks what a user gets to see of benefit products and orders: the stock left, the price
 * summary, the status text, the cashier's address and the time. The cases run through the exported
 * functions, so the price rules beneath them are exercised as well.
 */
import { expect, test } from 'vitest'
import type { BenefitOrder, BenefitSku } from '@/tamsel/api/benefit'
import { benefitOrderStatusText } from './order-texts'
import { benefitPayUrl } from './payment'
import { benefitPriceSummary, benefitSkuStock, shortPriceSummary } from './product'
import { formatBenefitTime } from './time'

type Order = Partial<BenefitOrder>

// The lower stock wins where both are given, and a side left undefined does not limit the other.
// Text such as 'many' and a fraction such as 1.5 count as 0.
test.each([
  [3, 5, 3],
  [7, undefined, 7],
  [undefined, 5, 5],
  [0, 5, 0],
  [undefined, 'many', 0],
  [undefined, 1.5, 0],
])('a product stock of %s and a SKU stock of %s leave %i', (product, sku, left) =>
  expect(benefitSkuStock({ stock: product }, { stock: sku as number })).toBe(left),
)

test('a summary names the cash price and the option in compute alone', () => {
  // Its cash part of 500 keeps this option out of the summary, which takes the first one payable
  // in compute alone: '150.00', shown as 150.
  const mixed = { id: 1, cashPrice: 500, computeAmount: '70' }
  const sku: BenefitSku = {
    id: 1,
    name: '',
    price: 990,
    paymentOptions: [mixed, { id: 2, cashPrice: 0, computeAmount: '150.00' }],
  }
  const texts = [sku, { ...sku, paymentOptions: [mixed] }, { ...sku, paymentOptions: [] }].map(benefitPriceSummary)
  expect([...texts, shortPriceSummary(sku)]).toEqual(['¥9.90 · 支持 150 算力', '¥9.90', '', '¥9.90 / 150算力'])
})

// The review flag matters only while the order is unpaid, so the closed order that still carries
// it reads '支付超时'.
test.each<[Order, string]>([
  [{ payStatus: 'PAID', fulfillmentStatus: 'PROCESSING', refundStatus: 'REQUESTED' }, '退款申请已受理'],
  [{ payStatus: 'PAID', fulfillmentStatus: 'SUCCEEDED' }, '权益已开通'],
  [{ payStatus: 'UNPAID', personalQrReview: true }, '已提交，等待审核'],
  [{ payStatus: 'CLOSED', closeReason: 'TIMEOUT', personalQrReview: true }, '支付超时'],
  [{ payStatus: 'CLOSED', closeReason: 'RISK' }, '支付已关闭'],
  [{}, '支付状态待确认'],
])('%j reads %s', (order, text) => expect(benefitOrderStatusText(order)).toBe(text))

// An order with neither `cashPrice` nor `paymentMode` still gets its address, as it names no price
// to judge. With mode 'FIXED' and no compute amount the price is invalid, and the address is
// empty.
test.each<[Order, string]>([
  [{ allowedActions: ['PAY_COMPUTE'], cashPrice: 0, computeAmount: '5' }, '?orderType=benefit&benefitOrderId=7'],
  [{ allowedActions: ['PAY'], payOrderId: 9, cashPrice: 100 }, '?id=9&orderType=benefit&benefitOrderId=7'],
  [{ allowedActions: ['PAY'], payOrderId: 9 }, '?id=9&orderType=benefit&benefitOrderId=7'],
  [{ allowedActions: ['PAY'], payOrderId: 9, paymentMode: 'FIXED', cashPrice: 100 }, ''],
  [{ allowedActions: ['CANCEL'], payOrderId: 9, cashPrice: 100 }, ''],
])('%j is paid at "%s"', (order, query) =>
  expect(benefitPayUrl({ id: 7, version: 1, computeStatus: 'NONE', ...order })).toBe(
    query && `/pages/pay/index${query}`,
  ),
)

test('a time may come as a list, as seconds, as milliseconds or as local text', () => {
  // `Date` counts months from 0, so 2 is March here and 3 in the list below. Building it from
  // local parts keeps the test independent of the time zone.
  const time = new Date(2026, 2, 4, 15, 6).getTime()
  const forms = [
    [2026, 3, 4, 15, 6],
    String(time / 1000),
    String(time),
    time,
    '2026-03-04T15:06',
    '2026-03-04 15:06:00.5',
  ]
  // The set shrinks to one entry only if every form gives the same text.
  expect(new Set(forms.map(formatBenefitTime))).toEqual(new Set(['2026-03-04 15:06:00']))
  expect([0, '', 'soon'].map(formatBenefitTime)).toEqual(['—', '—', '—'])
})
