import { expect, test } from 'vitest'
import { couponDeduction, normalizeUserCoupon, packageToOffer } from './coupon'
import { stillValidCoupon, storeCoupon } from './stored-coupon'

test.each([
  [{ couponType: 3, discountAmount: 0.85 }, 100, '8.5', 15],
  [{ type: 3, discount_amount: '0.85', discount_limit_amount: 10 }, 100, '8.5', 10],
  [{ templateType: 3, couponAmount: 9 }, 47.5, '9', 4.75],
  [{ couponType: 3, discountAmount: 1.2 }, 100, '12', 0],
  [{ couponType: 1, discountAmount: '20.00' }, 15, '20', 15],
  [{ amount: 20 }, 'much', '20', 0],
])('%j on an order of %s has the face %s and takes off %s', (record, orderAmount, amount, deduction) => {
  const coupon = normalizeUserCoupon(record, 0)
  expect([coupon.amount, couponDeduction(coupon, orderAmount)]).toEqual([amount, deduction])
})

test("a member's coupon says its terms", () => {
  expect(normalizeUserCoupon({}, 4)).toMatchObject({
    id: '4',
    name: '优惠券',
    thresholdText: '无门槛',
    reason: '原因：暂不可用',
    action: false,
    ruleTags: [],
  })
  const terms = { thresholdAmount: '50.00', validEndTime: '2026-03-05T23:59:59', unavailableReason: '请前往领取' }
  expect(normalizeUserCoupon({ ...terms, registeredMobileOnly: 'true', naturalMonthLimitOne: 1 }, 0)).toMatchObject({
    thresholdText: '满50使用',
    expireDate: '2026-03-05',
    action: true,
    ruleTags: ['仅限注册手机号', '每自然月限用1张'],
  })
})

test('the package on offer is the first for the business, else the first of all', () => {
  const packages = [1, 3].map(businessType => ({ id: businessType, items: [{ businessType }] }))
  expect(packageToOffer(packages, 3)).toMatchObject({ title: '优惠套餐', coupons: [{ name: '电费券', count: 1 }] })
  expect(packageToOffer(packages, 2)?.id).toBe(1)
  expect(packageToOffer([], 2)).toBeUndefined()
})

test('a stored coupon holds only for its own order, and while it is usable', () => {
  const coupon = normalizeUserCoupon({ couponUserId: 7 }, 0)
  const order = { orderAmount: 47.5, rechargeMobile: '13800138000' }
  storeCoupon({ ...coupon, ...order })
  expect(stillValidCoupon([coupon], order)?.id).toBe('7')
  expect(stillValidCoupon([], order)).toBeUndefined()
  expect(stillValidCoupon([coupon], { ...order, orderAmount: 47.51 })).toBeUndefined()
  expect(stillValidCoupon([coupon], { ...order, rechargeMobile: '' })).toBeUndefined()
})
