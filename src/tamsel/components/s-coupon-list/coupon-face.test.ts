import { expect, it } from 'vitest'
import { couponFace } from './coupon-face'

const COUPON = {
  name: '新人券',
  description: '',
  usePrice: 9900,
  discountType: 1,
  discountPrice: 1250,
  discountPercent: null,
  validityType: 2,
  validStartTime: new Date(2026, 0, 2).getTime(),
  validEndTime: new Date(2026, 0, 9).getTime(),
  fixedStartTerm: 0,
  fixedEndTerm: 7,
}

it.each([
  [{}, false, { figure: '12.5', threshold: '满99元可用', validity: '领取后 7 天内可用' }],
  [{}, true, { validity: '2026.01.02 - 2026.01.09' }],
  [{ fixedStartTerm: 2 }, false, { validity: '领取后第 2 至 7 天可用' }],
  [
    { discountType: 2, discountPercent: 85, usePrice: 0 },
    false,
    { isPercent: true, figure: '8.5', threshold: '无门槛' },
  ],
])('prints %j, taken: %s', (terms, isTaken, face) => {
  expect(couponFace({ ...COUPON, ...terms }, isTaken)).toMatchObject(face)
})
