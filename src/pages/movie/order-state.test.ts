import { expect, test } from 'vitest'
import { movieOrderStatusView, moviePayUrl } from './order-state'

const NOW = Date.UTC(2026, 2, 1)
const UNPAID = { id: 1, status: 'PENDING_PAYMENT', payOrderId: 9, expireTime: NOW + 1 }

test.each([
  [{}, '/pages/pay/index?id=9&orderType=3'],
  [{ expireTime: NOW }, ''],
  [{ expireTime: undefined }, ''],
  [{ personalQrReview: true }, ''],
  [{ payOrderId: null }, ''],
  [{ status: 'PAID' }, ''],
])('an unpaid order with %j is paid at "%s"', (change, url) => {
  expect(moviePayUrl({ ...UNPAID, ...change }, NOW)).toBe(url)
})

test('a review outweighs the status, and an unknown status has words too', () => {
  expect(movieOrderStatusView('PAID', true).label).toBe('已提交，等待审核')
  expect(movieOrderStatusView('constructor').label).toBe('状态更新中')
  expect(['REFUNDING', 'REFUNDED'].map(status => movieOrderStatusView(status).label)).toEqual(['退款中', '已退款'])
})
