/*
 * Offers coupon templates and keeps the coupons that members take from them. Taking one checks the
 * template, raises its count and issues a coupon that joins the template's terms with the member's
 * own data. No timer expires coupons: `couponsOf` updates them on reading, so code that needs a
 * current status must go through it. The exported cover and saving functions work on the terms
 * alone and change nothing.
 */
import type { CouponTemplate, CouponTerms, MemberCoupon } from '@/tamsel/api/promotion/coupon'
import templateSeeds from '../../data/coupons.json' with { type: 'json' }
import { type Member, memberSeed, memberState } from '../core/accounts'
import { type Call, defineArea, Envelope, findById, findByIds, pageOf, refuse } from '../core/area'
import { seeded } from '../core/seed'
import { nextId, type World, worldState } from '../core/world'
import { findSpu, type Goods, isInScope, SCOPE } from '../product/catalogue'

export const COUPON_STATUS = { USABLE: 1, USED: 2, EXPIRED: 3 }

const DAY_MS = 24 * 3_600_000
/**
 * As a template's `totalCount`, this means that it never runs out.
 */
const ENDLESS = -1
const AMOUNT_OFF = 1

interface Template extends Omit<CouponTemplate, 'canTake'> {
  /** How many one member may take. */
  takeLimitCount: number
}

/**
 * The part of a coupon that belongs to one member; all else comes from the template.
 */
interface Taking {
  id: number
  templateId: number
  status: number
  takeTime: number
}

export type HeldCoupon = MemberCoupon & Taking

const templates = worldState(world => seeded<Template[]>(world, templateSeeds))

const templateById = (world: World, id: unknown) =>
  findById(templates(world), id) ?? refuse(1013004000, '优惠券模板不存在')

/**
 * `taking` is spread after the terms, so the coupon's `id` is its own and not the template's.
 * Fixed dates win; otherwise the days count from the taking: terms of 0 and 7 make it valid from
 * that moment until 604,800,000 ms later. A null term counts as 0 days.
 */
function issue({ totalCount, takeCount, takeLimitCount, ...terms }: Template, taking: Taking): HeldCoupon {
  const daysAfterTaking = (days: number | null) => taking.takeTime + (days ?? 0) * DAY_MS
  return {
    ...terms,
    ...taking,
    validStartTime: terms.validStartTime ?? daysAfterTaking(terms.fixedStartTerm),
    validEndTime: terms.validEndTime ?? daysAfterTaking(terms.fixedEndTerm),
  }
}

const heldCoupons = memberState((world, member) =>
  memberSeed<Taking>(world, member, 'coupons').map(taking => issue(templateById(world, taking.templateId), taking)),
)

/** A member's coupons as of now: an unused one expires with its time. Orders move `status` on these records. */
export function couponsOf(world: World, member: Member) {
  const coupons = heldCoupons(world, member)
  for (const coupon of coupons) {
    // Only usable coupons expire, so a used one stays used. At exactly `validEndTime` a coupon is
    // still good.
    if (coupon.status === COUPON_STATUS.USABLE && coupon.validEndTime < world.now())
      coupon.status = COUPON_STATUS.EXPIRED
  }
  // This is the stored array, not a copy: taking a coupon pushes onto it.
  return coupons
}

/** Whether a coupon or a template is good for this goods item of the mall. */
export function couponCovers({ businessScopes, productScope, productScopeValues }: CouponTerms, spu: Goods) {
  // Terms without `businessScopes` are judged by their own `productScope`. Otherwise one matching
  // MALL scope is enough, and scopes of other business types are ignored.
  if (!businessScopes) return isInScope(spu, productScope, productScopeValues)
  return businessScopes.some(
    ({ businessType, scope, scopeValues }) => businessType === 'MALL' && isInScope(spu, SCOPE[scope], scopeValues),
  )
}

/** The fen that a coupon is worth against this price. */
export function couponSaving({ discountType, discountPrice, discountPercent }: CouponTerms, price: number) {
  if (discountType === AMOUNT_OFF) return discountPrice
  // `discountPercent` is the share still to pay: 80 on 9990 fen saves 1998. `discountPrice` then
  // acts as a cap, so 1000 limits the saving to 1000, while 0 or none leaves 1998.
  const percentOff = Math.floor((price * (100 - Number(discountPercent))) / 100)
  return Math.min(percentOff, discountPrice || percentOff)
}

/**
 * A null end time means that validity counts from the taking, so such a template does not end.
 */
const hasEnded = (world: World, { validEndTime }: Template) => validEndTime !== null && validEndTime < world.now()

const offeredTemplates = (world: World) => templates(world).filter(template => !hasEnded(world, template))

/**
 * Gives the message for the first obstacle, or undefined if the coupon may be taken. Used and
 * expired coupons count towards the member's limit too. Without a member, nothing counts as held.
 */
function reasonAgainstTaking(world: World, member: Member | undefined, template: Template) {
  const held = member ? couponsOf(world, member).filter(({ templateId }) => templateId === template.id) : []
  if (hasEnded(world, template)) return '优惠券已过期'
  if (held.length >= template.takeLimitCount) return '您已领取过该优惠券'
  if (template.totalCount !== ENDLESS && template.takeCount >= template.totalCount) return '优惠券已被领完'
}

/**
 * `canTake` uses the same check as the taking itself, so the two agree for the same member and
 * moment.
 */
const templateAnswer = ({ world, viewer }: Call, template: Template): CouponTemplate => ({
  ...template,
  canTake: !reasonAgainstTaking(world, viewer, template),
})

const templateAnswers = (call: Call, list: Template[]) => list.map(template => templateAnswer(call, template))

/**
 * `filter` yields a new array, so the sort does not disturb the member's own list.
 */
const couponsWithStatus = ({ world, member }: Call, status: number) =>
  couponsOf(world, member)
    .filter(coupon => coupon.status === status)
    .sort((one, other) => other.takeTime - one.takeTime)

export default defineArea({
  operations: {
    'GET /promotion/coupon-template/get': call => templateAnswer(call, templateById(call.world, call.query.id)),

    'GET /promotion/coupon-template/page': call =>
      pageOf(templateAnswers(call, offeredTemplates(call.world)), call.query),

    'GET /promotion/coupon-template/list-by-ids': call =>
      templateAnswers(call, findByIds(offeredTemplates(call.world), call.query.ids)),

    'GET /promotion/coupon-template/list'(call) {
      const spu = findSpu(call.world, call.query.spuId)
      // Unknown goods are covered by no template, so the list is empty.
      const covering = offeredTemplates(call.world).filter(template => spu && couponCovers(template, spu))
      // A missing or zero count becomes undefined, and `slice` then returns all.
      return templateAnswers(call, covering.slice(0, Number(call.query.count) || undefined))
    },

    'POST /promotion/coupon/take'({ world, member, body }: Call<{ templateId: number }>) {
      const template = templateById(world, body.templateId)
      const reason = reasonAgainstTaking(world, member, template)
      if (reason) refuse(1013005002, reason)
      // Counted only after the refusals; the next check for a sold-out template reads this number.
      template.takeCount += 1
      const taking = { id: nextId(world), templateId: template.id, status: COUPON_STATUS.USABLE, takeTime: world.now() }
      couponsOf(world, member).push(issue(template, taking))
      // Returned as an envelope so that the answer carries its own success message.
      return new Envelope({ code: 0, msg: '领取成功', data: true })
    },

    'GET /promotion/coupon/page': call => pageOf(couponsWithStatus(call, Number(call.query.status)), call.query),

    'GET /promotion/coupon/get': ({ world, member, query }) =>
      findById(couponsOf(world, member), query.id) ?? refuse(1013005000, '优惠券不存在'),

    'GET /promotion/coupon/get-unused-count': call => couponsWithStatus(call, COUPON_STATUS.USABLE).length,
  },
})
