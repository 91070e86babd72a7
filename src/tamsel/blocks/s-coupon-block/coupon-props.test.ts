/*
 * Checks the printed coupon texts by changing a field or none of one template per row.
 * `toMatchObject` compares just the fields a row names, so the rest may differ unnoticed.
 */
import { expect, test } from 'vitest'
import type { CouponTemplate } from '@/tamsel/api/promotion/coupon'
import { couponProps } from './coupon-props'

/**
 * Holds both a reduction and a percentage, so changing `discountType` alone switches the kind:
 * 1250 prints as 12.5, and 85 as 8.5.
 */
const TEMPLATE: CouponTemplate = {
  id: 1,
  name: '满减券',
  description: '',
  usePrice: 10000,
  discountType: 1,
  discountPrice: 1250,
  discountPercent: 85,
  validityType: 1,
  validStartTime: new Date(2026, 0, 5).getTime(),
  validEndTime: new Date(2026, 1, 28, 23, 59).getTime(),
  fixedStartTerm: 0,
  fixedEndTerm: 7,
  totalCount: 120,
  takeCount: 100,
  canTake: true,
}

test.each([
  [{}, { type: 'reduce', value: '12.5', title: '满100元,减12.5元', sellBy: '2026-01-05 至 2026-02-28', surplus: 20 }],
  [{ discountType: 2 }, { type: 'percent', value: '8.5', title: '满100元,打8.5折' }],
  [{ discountType: 3 }, { type: '未知【3】', value: '未知【3】', title: '满100元,打8.5折' }],
  [{ validityType: 2 }, { sellBy: '领取后第 0 - 7 天内可用' }],
  [{ validityType: 9 }, { sellBy: '未知【9】' }],
  [{ totalCount: -1 }, { surplus: -1 }],
  // One too many taken must not read as "unlimited".
  [{ takeCount: 121 }, { surplus: 0 }],
])('a template with %o prints %o', (change, face) => {
  expect(couponProps({ ...TEMPLATE, ...change })).toMatchObject(face)
})
