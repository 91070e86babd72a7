/*
 * Checks three things of an unpaid order through a table of small changes to it: when it has a
 * cashier address, when that address is empty, and which label a status reads.
 */
import { expect, test } from 'vitest'
import { movieOrderStatusView, moviePayUrl } from './order-state'

const UNPAID = { id: 1, status: 'PENDING_PAYMENT', payOrderId: 9 }

test.each([
  [{}, '/pages/pay/index?id=9&orderType=3'],
  [{ expireTime: 0 }, '/pages/pay/index?id=9&orderType=3'],
  [{ personalQrReview: true }, ''],
  [{ payOrderId: null }, ''],
  [{ status: 'PAID' }, ''],
])('an unpaid order with %j is paid at "%s"', (change, url) => {
  expect(moviePayUrl({ ...UNPAID, ...change })).toBe(url)
})

// 'constructor' is a name that plain objects inherit; the Map lookup does not find it, so the
// fallback label is shown.
test.each([
  ['PAID', true, '已提交，等待审核'],
  ['REFUNDING', false, '退款中'],
  ['REFUNDED', false, '已退款'],
  ['constructor', false, '状态更新中'],
])('the status %s, under review: %s, reads %s', (status, isUnderReview, label) => {
  expect(movieOrderStatusView(status, isUnderReview).label).toBe(label)
})
