import { computed, ref, shallowRef } from 'vue'
import { onLoad } from '@/kit/pages'
import { type BenefitOrder, checkout as getCheckout, payCheckout } from '@/tamsel/api/benefit'
import { onSignIn } from '@/tamsel/composables/on-member-change'
import { useAction } from '@/tamsel/composables/use-action'
import { type Id, Refusal } from '@/tamsel/request'
import { toastFailure, wantsLogin } from './answers'
import { type CheckoutMethod, costsAsShown } from './benefit-quote'
import { channelParams } from './payment-plan'
import { benefitDetailRoute } from './routes'
import { useBalances } from './use-balances'
import { useCheckoutQuote } from './use-checkout-quote'
import { useComputePayment } from './use-compute-payment'
import { usePayOrder } from './use-pay-order'
import { mainButton, statusAfterFailure } from './view'

/** The cashier for a benefit checkout, which becomes an order only when the user pays. */
export function useCheckoutCashier(checkoutId: Id) {
  const balances = useBalances()
  const order = usePayOrder({ orderType: 'benefit' })
  const choice = useCheckoutQuote(checkoutId, balances)
  const benefitOrder = shallowRef<BenefitOrder>()
  const isLoading = ref(true)
  const sendComputePayment = useComputePayment()

  const payStatus = computed(() => (isLoading.value ? 'checking' : order.payStatus))
  const button = computed(() =>
    mainButton(payStatus.value, { canPay: choice.isQuoted && !choice.method?.disabled && !order.isLeaving }),
  )

  async function loadCheckout() {
    try {
      choice.take(await getCheckout(checkoutId))
      order.payStatus = 'payable'
    } catch (error) {
      order.settle(statusAfterFailure(error))
      toastFailure(error, '结算信息查询失败')
    }
  }

  async function load() {
    isLoading.value = true
    await balances.loadWith(loadCheckout())
    isLoading.value = false
    // The app was started anew while its payer was in another one: only the order knows whether it has been paid.
    const orderId = choice.checkout?.orderId
    if (orderId) order.leave(benefitDetailRoute(orderId))
    else await choice.review()
  }

  async function payInCompute(placed: BenefitOrder) {
    if (!(await balances.ensureCompute(placed))) return choice.review()
    await sendComputePayment(placed)
    order.leave(benefitDetailRoute(placed.id))
  }

  async function payInCash(payOrderId: Id, { channelValue }: CheckoutMethod) {
    if (!(await order.load(payOrderId))) return
    const params = channelParams(channelValue, { merchantOrderId: order.merchantOrderId })
    await order.launch(channelValue, params, order.record?.appId ?? undefined)
  }

  /** The option is locked before the backend hears of it: if the answer is lost, only the same order can be tried. */
  async function placeAndPay(method: CheckoutMethod) {
    const formerLock = choice.lockedOptionId
    choice.lockedOptionId = method.optionId
    const terms = { checkoutId, paymentOptionId: method.optionId, couponId: choice.couponId }
    const placed = await payCheckout(terms).catch(error => {
      if (wantsLogin(error)) choice.lockedOptionId = formerLock
      if (error instanceof Refusal) choice.lockedOptionId = undefined
      throw error
    })
    benefitOrder.value = placed
    choice.checkout &&= { ...choice.checkout, orderId: placed.id, computeStatus: placed.computeStatus }

    const mayPay = placed.payStatus !== 'PAID' && costsAsShown(placed, method)
    if (mayPay && method.kind === 'benefitCompute') return payInCompute(placed)
    if (mayPay && placed.payOrderId) return payInCash(placed.payOrderId, method)
    order.leave(benefitDetailRoute(placed.id))
  }

  const { run: pay, busy: isPaying } = useAction(async () => {
    if (!button.value.enabled || !choice.method) return
    try {
      await placeAndPay(choice.method)
    } catch (error) {
      toastFailure(error, '支付结果待确认，请重试查询同一订单')
      if (wantsLogin(error)) return
      await balances.loadWith(loadCheckout())
      if (order.payStatus === 'payable') await choice.review()
    }
  })

  order.watchForPayment()
  onLoad(load)
  // What a member was about to pay when their session ended stays as they chose it.
  onSignIn(() => payStatus.value === 'payable' || load())

  return { balances, choice, benefitOrder, payStatus, button, isPaying, load, pay }
}
