import { expect, test } from 'vitest'
import { couponScopes } from './coupon-scopes'

const entry = (businessType: string, scope: string) => ({ businessType, scope, scopeValues: [] })

test.each<[object, string[]]>([
  [{ productScope: 3, businessScopes: null }, ['商城 · 指定分类可用']],
  [{ productScope: 0 }, []],
  [{ productScope: 1, businessScopes: [] }, []],
  [{ productScope: 1, businessScopes: 'MALL' }, []],
  [{ businessScopes: [null, entry('BENEFIT', 'CATEGORY'), entry('FILM', 'ALL'), entry('MALL', 'BRAND')] }, []],
  [
    { businessScopes: [entry('PHONE_RECHARGE', 'ALL'), entry('BENEFIT', 'PRODUCT')] },
    ['话费充值 · 全部商品可用', '权益兑换 · 指定商品可用'],
  ],
])('%j', (coupon, labels) => {
  expect(couponScopes(coupon).map(({ label }) => label)).toEqual(labels)
})
