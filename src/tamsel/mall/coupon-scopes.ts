// Where a coupon can be used.
import { type CouponBusinessScope, type CouponTerms, PRODUCT_SCOPE } from '@/tamsel/api/promotion/coupon'

const COUPON_BUSINESS_ROUTES = new Map([
  ['MALL', { name: '商城', route: '/pages/index/index' }],
  ['BENEFIT', { name: '权益兑换', route: '/pages/benefit/index' }],
  ['PHONE_RECHARGE', { name: '话费充值', route: '/pages/recharge/index' }],
])

const SCOPE_TEXTS = new Map([
  ['ALL', '全部商品可用'],
  ['PRODUCT', '指定商品可用'],
  ['CATEGORY', '指定分类可用'],
])

export type CouponScope = CouponBusinessScope & { name: string; route: string; label: string }

type Scoped = Pick<CouponTerms, 'productScope' | 'productScopeValues' | 'businessScopes'>

/** An older coupon knows only the mall. */
function mallScopeOf({ productScope, productScopeValues = [] }: Scoped): CouponBusinessScope[] {
  const scope = (['ALL', 'PRODUCT', 'CATEGORY'] as const).find(name => PRODUCT_SCOPE[name] === productScope)
  return scope ? [{ businessType: 'MALL', scope, scopeValues: productScopeValues }] : []
}

/** Only the mall has categories; an entry that makes no sense is left out. */
export function couponScopes(coupon: Scoped): CouponScope[] {
  const entries = coupon.businessScopes ?? mallScopeOf(coupon)
  return (Array.isArray(entries) ? entries : []).flatMap(entry => {
    const business = COUPON_BUSINESS_ROUTES.get(entry?.businessType)
    const text = SCOPE_TEXTS.get(entry?.scope)
    if (!business || !text || (entry.scope === 'CATEGORY' && entry.businessType !== 'MALL')) return []
    return { ...entry, ...business, label: `${business.name} · ${text}` }
  })
}
