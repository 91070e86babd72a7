/*
 * Takes a member from a chosen SKU to a single benefit order. Creating a checkout stores the
 * purchase and its payment options, a quote prices one choice without storing anything, and paying
 * turns the checkout into an order. Quote and payment both get their figures from termsOf, so the
 * two follow the same rules. Checkouts are kept per world, and requests reach them through
 * ownCheckout.
 */
import type {
  BenefitCheckout,
  BenefitCheckoutChoice,
  BenefitCheckoutQuote,
  NewBenefitCheckout,
} from '@/tamsel/api/benefit'
import type { SettlementCoupon } from '@/tamsel/api/trade/order'
import type { Id } from '@/tamsel/request'
import type { Member } from '../core/accounts'
import { memberNamed } from '../core/accounts'
import { type Call, defineArea, findById, refuse } from '../core/area'
import { nextId, type World, worldState } from '../core/world'
import { COUPON_STATUS, couponSaving, couponsOf, type HeldCoupon } from '../promotion/coupon'
import { paymentOptionsOf, productWithId, purchaseOf } from './catalogue'
import { placeBenefitOrder } from './payment'
import { benefitOrderAnswer, type PaymentOption, type Purchase, type StoredBenefitOrder } from './stored-order'

interface StoredCheckout {
  id: number
  member: Member
  /**
   * Absent on checkouts made through the control.
   */
  requestId?: string
  purchase: Purchase
  paymentOptions: PaymentOption[]
  /** A checkout becomes one order, however often it is paid. */
  order?: StoredBenefitOrder
}

const SAMPLE_PURCHASE: Purchase = { productId: 1, productName: '星河视频会员', skuName: '季卡' }
const SAMPLE_OPTIONS: PaymentOption[] = [
  { id: 1, paymentMode: 'FIXED', cashPrice: 6800, computeAmount: '0', channelCodes: ['alipay_app', 'wallet', 'mock'] },
  { id: 2, paymentMode: 'FIXED', cashPrice: 4800, computeAmount: '20.50', channelCodes: ['alipay_app', 'wallet'] },
  { id: 3, paymentMode: 'FIXED', cashPrice: 0, computeAmount: '72', channelCodes: [] },
]

const checkouts = worldState<StoredCheckout[]>(() => [])

/**
 * Members are compared as objects, not by id. Another member's checkout gets the same refusal as
 * an unknown one.
 */
function ownCheckout({ world, member }: Call, id: unknown) {
  const checkout = findById(checkouts(world), id)
  return checkout?.member === member ? checkout : refuse(1030001000, '结算单不存在或已失效')
}

/**
 * One scope entry must name both BENEFIT and ALL; a coupon without scopes does not apply. A price
 * below usePrice gives match false with no reason attached.
 */
function judgeCoupon(coupon: HeldCoupon, { cashPrice }: PaymentOption): SettlementCoupon {
  const applies = coupon.businessScopes?.some(
    ({ businessType, scope }) => businessType === 'BENEFIT' && scope === 'ALL',
  )
  if (!applies) return { ...coupon, match: false, mismatchReason: '该券不适用于权益商品' }
  // The first condition rules out options paid with compute alone, which a coupon with a usePrice
  // of 0 would otherwise match.
  return { ...coupon, match: cashPrice > 0 && cashPrice >= coupon.usePrice }
}

const usableCoupons = (world: World, member: Member) =>
  couponsOf(world, member).filter(({ status }) => status === COUPON_STATUS.USABLE)

/** What a choice comes to. Once there is an order, its terms are the only ones. */
function termsOf(world: World, { member, paymentOptions, order }: StoredCheckout, choice: BenefitCheckoutChoice) {
  const option = findById(paymentOptions, choice.paymentOptionId) ?? refuse(1030001001, '支付方案不存在')
  // Compares the option objects themselves, so the order has to keep the very option it was placed
  // with. A coupon chosen after that is ignored, as the order's own terms are returned.
  if (order) return order.option === option ? order : refuse(1030001002, '该结算单已选定其他支付方案')

  const coupon = findById(usableCoupons(world, member), choice.couponId)
  // A coupon that was asked for but is not held, not usable or not matching is refused, not
  // silently dropped.
  if (choice.couponId && !(coupon && judgeCoupon(coupon, option).match)) refuse(1013005003, '优惠券不可用')
  // The saving stops one short of the price, so some cash is left to pay: a saving of 5000 on 4800
  // becomes 4799 and leaves 1.
  const couponPrice = coupon ? Math.min(couponSaving(coupon, option.cashPrice), option.cashPrice - 1) : 0
  return { option, coupon, couponPrice }
}

export default defineArea({
  operations: {
    'POST /benefit/checkout/create'({ world, member, body }: Call<NewBenefitCheckout>) {
      const { productId, skuId, version, formValues, requestId } = body
      // Repeating a request id gives the member the first checkout again. The search precedes the
      // stock and version checks, so a retry succeeds even when the SKU has sold out since.
      const made = checkouts(world).find(checkout => checkout.member === member && checkout.requestId === requestId)
      if (made) return { checkoutId: made.id }

      const product = productWithId(productId)
      const sku = findById(product.skus, skuId)
      // An unknown SKU counts as sold out, and so does one without a stock figure. The product
      // itself is refused only at exactly 0.
      if (!sku?.stock || product.stock === 0) refuse(1030001003, '所选套餐已售罄')
      if (version !== product.version) refuse(1030001004, '商品信息已更新，请返回重新选择')
      // An empty string counts as not filled in. Only the first such field is named in the
      // refusal.
      const unfilled = product.formFields?.find(({ key, required }) => required && !formValues[key])
      if (unfilled) refuse(400, `请填写${unfilled.label}`)

      const id = nextId(world)
      const purchase = purchaseOf(product, sku, formValues)
      // Options and purchase are fixed here; quoting and paying read them from the checkout and
      // not from the catalogue.
      checkouts(world).push({ id, member, requestId, purchase, paymentOptions: paymentOptionsOf(sku) })
      return { checkoutId: id }
    },

    'GET /benefit/checkout/get'(call): BenefitCheckout {
      // The price is that of the first option, whichever one is chosen later. The selected option
      // and coupon stay undefined until there is an order.
      const { id, paymentOptions, order } = ownCheckout(call, call.query.checkoutId)
      return {
        checkoutId: id,
        price: paymentOptions[0]?.cashPrice,
        paymentOptions,
        selectedPaymentOptionId: order?.option.id,
        couponId: order?.coupon?.id,
        computeStatus: order?.computeStatus ?? 'NONE',
        orderId: order?.id,
      }
    },

    'POST /benefit/checkout/quote'(call: Call<BenefitCheckoutChoice>): BenefitCheckoutQuote {
      const { world, member, body } = call
      // With a base price of 6800 and a couponPrice of 500 the quote says 6300. The coupon list
      // also holds those that do not match, each judged against the chosen option.
      const { option, coupon, couponPrice } = termsOf(world, ownCheckout(call, body.checkoutId), body)
      return {
        paymentOptionId: option.id,
        paymentMode: option.paymentMode,
        computeAmount: option.computeAmount,
        baseCashPrice: option.cashPrice,
        cashPrice: option.cashPrice - couponPrice,
        couponPrice,
        couponId: coupon?.id,
        coupons: usableCoupons(world, member).map(held => judgeCoupon(held, option)),
      }
    },

    'POST /benefit/checkout/pay'(call: Call<BenefitCheckoutChoice>) {
      const { world, member, body } = call
      const checkout = ownCheckout(call, body.checkoutId)
      const terms = termsOf(world, checkout, body)
      // The right side runs only while there is no order, so paying again places nothing new and
      // answers with the existing order. Another option has been refused by termsOf before this.
      checkout.order ??= placeBenefitOrder(world, { ...checkout.purchase, ...terms, member })
      return benefitOrderAnswer(checkout.order)
    },
  },

  controls: {
    /**
     * A checkout with three options: 1 is cash, 2 cash and compute, 3 compute alone. With `orderedWith` it has become
     * an unpaid order of that option already, which is answered too.
     */
    createBenefitCheckout(
      world,
      input: { memberId?: Id; paymentOptions?: PaymentOption[]; orderedWith?: Id; couponId?: Id },
    ) {
      const { memberId, paymentOptions = SAMPLE_OPTIONS, orderedWith, couponId } = input
      const member = memberNamed(world, memberId)
      const checkout: StoredCheckout = { id: nextId(world), member, purchase: SAMPLE_PURCHASE, paymentOptions }
      // Stored before any order is placed, so the checkout remains even when the terms below are
      // refused.
      checkouts(world).push(checkout)
      if (orderedWith) {
        // Goes through the same terms as a real payment, so an unknown option or an unusable
        // coupon is refused here too.
        const terms = termsOf(world, checkout, { checkoutId: checkout.id, paymentOptionId: orderedWith, couponId })
        checkout.order = placeBenefitOrder(world, { ...checkout.purchase, ...terms, member })
      }
      return { checkoutId: checkout.id, order: checkout.order && benefitOrderAnswer(checkout.order) }
    },
  },
})
