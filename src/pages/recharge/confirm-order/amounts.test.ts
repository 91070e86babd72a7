import { expect, test } from 'vitest'
import { normalizeUserCoupon } from '@/biz/recharge/coupon'
import type { StoredRechargeCoupon } from '@/tamsel/api/coupon'
import { applicableCoupon, computeDeductionText, orderAmountOf, payAmountOf } from './amounts'

const DRAFT = { noramlPrice: 47.5, cash: 50, phone: '138 0013 8000' }

const chosen = (changes: Partial<StoredRechargeCoupon> = {}): StoredRechargeCoupon => ({
  ...normalizeUserCoupon({ id: 7, couponType: 3, discountAmount: 0.85 }, 0),
  orderAmount: 47.5,
  rechargeMobile: '13800138000',
  ...changes,
})

test.each([
  [{ comboMaxRate: 150 }, '算力抵扣100%（约￥47.5）'],
  [{ comboMaxRate: '12.50', comboMaxRateIdentity: ' 店长 ' }, '当前身份店长可抵扣12.5%（约￥5.94）'],
  [{ comboMaxRate: 10, nextComboMaxRate: null }, '算力抵扣10%，已达最高抵扣（约￥4.75）'],
  [{ comboMaxRate: 10, nextComboMaxRate: 120 }, '算力抵扣10%，升级为更高身份可抵扣100%（约￥4.75）'],
  [{ comboMaxRate: 100, nextComboMaxRate: 120 }, '算力抵扣100%，已达最高抵扣（约￥47.5）'],
  [{ comboMaxRate: 0 }, ''],
  [{ comboMaxRate: 'none' }, ''],
  [undefined, ''],
])('the overview %j reads "%s"', (overview, text) => {
  expect(computeDeductionText(overview, 47.5)).toBe(text)
})

test.each([
  ['for this order', chosen(), true],
  ['for another amount', chosen({ orderAmount: 95 }), false],
  ['on the form, for whatever amount', chosen({ orderAmount: 95, sourcePage: 'recharge-index' }), true],
  ['for another number', chosen({ rechargeMobile: '13800006021', sourcePage: 'recharge-index' }), false],
])('a stored coupon chosen %s', (_how, stored, applies) => {
  expect(applicableCoupon(DRAFT, stored)).toBe(applies ? stored : undefined)
})

test("the draft's own coupon applies when none is stored", () => {
  const selectedCoupon = chosen({ orderAmount: 95 })
  expect(applicableCoupon({ ...DRAFT, selectedCoupon })).toBe(selectedCoupon)
})

test("the total is whole fen, and takes the backend's figure only when it is ours but for rounding", () => {
  expect(orderAmountOf({ ...DRAFT, noramlPrice: 0 })).toBe(50)
  expect(payAmountOf(47.5)).toBe(47.5)
  expect(payAmountOf(47.5, chosen())).toBe(40.38)
  expect(payAmountOf(47.5, chosen({ payAmount: '40.37' }))).toBe(40.37)
})
