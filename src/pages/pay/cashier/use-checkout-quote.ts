import { computed, reactive, ref, shallowRef } from 'vue'
import { type BenefitCheckout, type BenefitCheckoutQuote, quoteCheckout } from '@/tamsel/api/benefit'
import type { SettlementCoupon } from '@/tamsel/api/trade/order'
import { latestOnly } from '@/tamsel/helper/async'
import { sameId } from '@/tamsel/helper/id'
import { type Id, Refusal } from '@/tamsel/request'
import { toastFailure } from './answers'
import { checkoutMethods, keptChoice, quoteFault } from './benefit-quote'
import type { Balances } from './methods'

/** The option and the coupon that the user picks for a benefit checkout, and the backend's price for them. */
export function useCheckoutQuote(checkoutId: Id, balances: Balances) {
  const checkout = shallowRef<BenefitCheckout>()
  const quote = shallowRef<BenefitCheckoutQuote>()
  const coupons = shallowRef<SettlementCoupon[]>([])
  const couponId = ref<Id | null>(null)
  const lockedOptionId = ref<Id>()
  const payment = ref('')
  const isQuoting = ref(false)
  const quotes = latestOnly()
  let wasQuoted = false

  const methods = computed(() =>
    checkoutMethods({
      checkout: checkout.value,
      quote: quote.value,
      lockedOptionId: lockedOptionId.value,
      availableCompute: balances.availableCompute,
    }),
  )
  const method = computed(() => methods.value.find(({ value }) => value === payment.value))
  const isQuoted = computed(() => !isQuoting.value && sameId(quote.value?.paymentOptionId, method.value?.optionId))

  async function quoteBenefitCheckout() {
    const paymentOptionId = method.value?.optionId
    if (paymentOptionId === undefined) return
    const isLatest = quotes.begin()
    isQuoting.value = true
    try {
      const answer = await quoteCheckout({ checkoutId, paymentOptionId, couponId: couponId.value })
      if (!isLatest()) return
      const fault = quoteFault(answer, paymentOptionId)
      if (fault) throw new Error(fault)
      quote.value = answer
      wasQuoted = true
      couponId.value = answer.couponId ?? null
      coupons.value = answer.coupons ?? []
      payment.value = keptChoice(methods.value, payment.value, true)
    } catch (error) {
      if (!isLatest()) return
      quote.value = undefined
      toastFailure(error, '优惠报价失败，请重试')
      if (error instanceof Refusal) await quoteWithoutCoupon()
    } finally {
      if (isLatest()) isQuoting.value = false
    }
  }

  /** A coupon that the backend refuses must not keep the rest from being paid. */
  async function quoteWithoutCoupon() {
    if (couponId.value === null || lockedOptionId.value !== undefined) return
    couponId.value = null
    await quoteBenefitCheckout()
  }

  /** Starts afresh from the checkout as the backend has it. An option that was locked stays locked. */
  function take(loaded: BenefitCheckout) {
    checkout.value = loaded
    quote.value = undefined
    if (!loaded.selectedPaymentOptionId) return
    lockedOptionId.value = loaded.selectedPaymentOptionId
    couponId.value = loaded.couponId ?? null
  }

  /** Makes sure that the choice is one that can be paid, and that it has its price. */
  async function review() {
    payment.value = keptChoice(methods.value, payment.value, wasQuoted)
    if (!isQuoted.value) await quoteBenefitCheckout()
  }

  /** A tap within the chosen option quotes only if the last quote has failed. */
  async function choose(value: string) {
    const before = method.value?.optionId
    payment.value = value
    if (!sameId(before, method.value?.optionId)) {
      if (lockedOptionId.value === undefined) couponId.value = null
      quote.value = undefined
    } else if (isQuoting.value || isQuoted.value) return
    await quoteBenefitCheckout()
  }

  async function chooseCoupon(id: Id | undefined) {
    if (lockedOptionId.value !== undefined) return
    couponId.value = id ?? null
    await quoteBenefitCheckout()
  }

  return reactive({
    checkout,
    quote,
    coupons,
    couponId,
    lockedOptionId,
    methods,
    method,
    isQuoting,
    isQuoted,
    take,
    review,
    choose,
    chooseCoupon,
  })
}
