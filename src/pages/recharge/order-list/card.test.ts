import { expect, test } from 'vitest'
import { afterSaleButton, countdownText, stateChips } from './card'

test.each([
  [0, 0, ['待付款']],
  [3, 0, ['待审核']],
  [1, 130, ['待审核']],
  [2, 0, ['已过期']],
  [1, 40, ['已过期']],
  [1, 5, ['充值中']],
  [1, 30, ['撤单中']],
  [1, 90, ['部分充值成功']],
  [1, 110, ['退款中']],
  [1, 120, ['订单已退款']],
])('pay status %i with order status %i shows %j', (payStatus, orderStatus, texts) => {
  expect(stateChips({ payStatus, orderStatus }).map(({ text }) => text)).toEqual(texts)
})

test.each([
  [100, 0, 0, '提交售后', 'application'],
  [10, 30, 0, '提交售后', 'application'],
  [100, 10, 0, '售后中', 'ticket'],
  [90, 20, 0, '订单已退款', 'order'],
  [20, 0, 0, '提交售后', 'application'],
  [90, 0, 0, '订单退款中', 'order'],
  [30, 0, 1, '提交售后', 'application'],
  [100, 15, 0, undefined, undefined],
  [40, 10, 0, undefined, undefined],
])('status %i, after-sale %i, isAfterSale %i offers %s', (orderStatus, afterSaleStatus, isAfterSale, text, opens) => {
  const button = afterSaleButton({ orderStatus, afterSaleStatus, isAfterSale })
  expect([button?.text, button?.opens]).toEqual([text, opens])
})

test('the minutes of a countdown go beyond an hour', () => {
  expect([125, 6000].map(countdownText)).toEqual(['02:05', '100:00'])
})
