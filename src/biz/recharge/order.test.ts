/*
 * Pins down how an order's two statuses, account lines, payment and refund are read, mostly
 * through tables of plain objects. The orders carry just the fields that a row is about, so the
 * rows also show which fallback steps in when a field is missing. Amounts come both as numbers and
 * as text, since the code under test has to take either.
 */
import { expect, test } from 'vitest'
import { canDeleteExpiredRecharge, canRepeatRecharge, orderMetaLines, rechargeOrderStatusText } from './order'
import { rechargePaymentDisplay, refundDisplay, uncreditedAmount } from './payment'

const PAID_TWO_WAYS = {
  comboPayment: true,
  payChannelCodeDesc: '钱包余额',
  channelPaidAmount: 42.75,
  computePaidAmount: '4.75',
}

// Order status 0 can be repeated and deleted only once its payment is closed, which is pay status
// 2. Status 40 is a closed order, while 20, 90 and 100 can be repeated but not deleted.
test.each([
  [0, 0, false, false],
  [0, 2, true, true],
  [40, 2, true, true],
  [10, 1, false, false],
  [30, 1, false, false],
  [20, 1, true, false],
  [90, 1, true, false],
  [100, 1, true, false],
])('order status %i with pay status %i: repeat %s, delete %s', (orderStatus, payStatus, repeat, remove) => {
  const order = { orderStatus, payStatus }
  expect([canRepeatRecharge(order), canDeleteExpiredRecharge(order)]).toEqual([repeat, remove])
})

test('an unknown status reads as being handled', () => {
  expect(['100', 40, 30, undefined].map(rechargeOrderStatusText)).toEqual(['充值成功', '已关闭', '处理中', '处理中'])
})

test('the account lines keep their places when parts are missing', () => {
  const values = orderMetaLines('1', { province: '广东省', area: '顺德区' }).map(({ value }) => value)
  // The account is missing, yet its line stays with an empty value. The absent city leaves no
  // doubled dash between province and area.
  expect(values).toEqual(['', '', '广东省-顺德区'])
  expect(orderMetaLines(3, {})).toEqual([])
})

test.each([
  [{ payAmount: 95 }, { total: 95, unit: '元', showFee: false, channelName: '支付渠道' }],
  [
    { payChannelCode: 'compute', paymentTotal: '99.75', paymentAmount: 95, paymentFee: '4.75' },
    { total: 99.75, fee: 4.75, unit: '算力', showFee: true },
  ],
  [
    { comboPayment: true, payChannelCode: 'wallet_pay', computePaidAmount: '9.5', channelPaidAmount: 85.5 },
    { channelName: '钱包余额', total: 9.5, channelPaidAmount: 85.5, unit: '算力' },
  ],
  [{ comboPayment: true, payChannelCode: 'alipay_app' }, { channelName: '支付宝' }],
])('the payment %j', (order, lines) => {
  // Only the fields named in a row are compared, so each row can leave out what it is not about.
  expect(rechargePaymentDisplay(order)).toMatchObject(lines)
})

// A refund of 0 counts as none named, so the second row falls back to 95. Half of 47.5 splits into
// 21.375 and 2.375, and the odd fen goes to the compute part.
test.each([
  [{ refundPrice: '66.02', payAmount: 190 }, ['66.02元', '原支付渠道']],
  [{ refundAmount: 0, payAmount: 95, paymentTotal: 1, payChannelCodeDesc: '支付宝' }, ['95元', '支付宝']],
  [{ payChannelCode: 'compute', payAmount: 95, paymentTotal: 99.75 }, ['99.75算力', '算力支付']],
  [{ payType: 3, refundPrice: 40 }, ['40积分', '原支付渠道']],
  [{ ...PAID_TWO_WAYS, refundPrice: 47.5 }, ['42.75元 + 4.75算力', '钱包余额和算力']],
  [{ ...PAID_TWO_WAYS, refundPrice: 23.75 }, ['21.37元 + 2.38算力', '钱包余额和算力']],
  [{ comboPayment: true, refundPrice: 47.5 }, ['47.5元', '原支付渠道']],
  [PAID_TWO_WAYS, ['42.75元 + 4.75算力', '钱包余额和算力']],
])('the refund of %j', (order, expected) => {
  // The order of the values follows the returned object, so `amount` has to stay in front of
  // `channel`.
  expect(Object.values(refundDisplay(order))).toEqual(expected)
})

test('what has not arrived is exact to the fen', () => {
  // Plain subtraction of these numbers gives 17.799999999999997, which `toBe` would refuse.
  expect(uncreditedAmount({ costPrice: 50, successPrice: 32.2 })).toBe(17.8)
})
