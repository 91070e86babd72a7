import { computed, ref, shallowRef } from 'vue'
import { canPayBenefitCompute, isAwaitingCompute } from '@/biz/benefit/payment'
import { normalizeBenefitPrice } from '@/biz/benefit/price'
import { onLoad } from '@/kit/pages'
import { type BenefitOrder, order as getBenefitOrder } from '@/tamsel/api/benefit'
import { onSignIn } from '@/tamsel/composables/on-member-change'
import { useAction } from '@/tamsel/composables/use-action'
import { useExit } from '@/tamsel/composables/use-exit'
import type { Id } from '@/tamsel/request'
import { toastFailure } from './answers'
import { BENEFIT_COMPUTE } from './benefit-quote'
import type { PayMethod } from './methods'
import { benefitDetailRoute } from './routes'
import { useBalances } from './use-balances'
import { useComputePayment } from './use-compute-payment'
import { type CashierPayStatus, mainButton, statusAfterFailure } from './view'

/** The cashier for a benefit order that is paid wholly in compute. */
export function useComputeCashier(benefitOrderId: Id) {
  const balances = useBalances()
  const { leave, isLeaving } = useExit()
  const benefitOrder = shallowRef<BenefitOrder>()
  const orderStatus = ref<CashierPayStatus>('checking')
  const isLoading = ref(true)
  const payInCompute = useComputePayment()

  const payStatus = computed(() => (isLoading.value ? 'checking' : orderStatus.value))
  const computeAmount = computed(() => benefitOrder.value && normalizeBenefitPrice(benefitOrder.value).compute)
  const method = computed<PayMethod>(() => ({
    ...BENEFIT_COMPUTE,
    value: 'benefit_compute',
    disabled: !canPayBenefitCompute(benefitOrder.value, balances.availableCompute),
    frozenCompute: benefitOrder.value?.computeStatus === 'FROZEN' ? computeAmount.value : undefined,
  }))
  const button = computed(() => mainButton(payStatus.value, { canPay: !method.value.disabled && !isLeaving.value }))

  const showOrder = () => leave(benefitDetailRoute(benefitOrderId))

  /** Resolves the order as long as compute can pay it. */
  async function loadOrder() {
    try {
      const order = await getBenefitOrder(benefitOrderId)
      const isPayable = isAwaitingCompute(order)
      benefitOrder.value = order
      orderStatus.value = isPayable ? 'payable' : 'expired'
      if (isPayable) return order
      showOrder()
    } catch (error) {
      orderStatus.value = statusAfterFailure(error)
      toastFailure(error, '订单状态查询失败')
    }
  }

  async function load() {
    isLoading.value = true
    await balances.loadWith(loadOrder())
    isLoading.value = false
  }

  const { run: pay, busy: isPaying } = useAction(async () => {
    const payable = await loadOrder()
    if (!payable || !(await balances.ensureCompute(payable))) return
    await payInCompute(payable).then(showOrder, error => toastFailure(error, '支付结果待确认，请刷新订单查看'))
  })

  onLoad(load)
  // What a member was about to pay when their session ended stays as they chose it.
  onSignIn(() => payStatus.value === 'payable' || load())

  return { balances, benefitOrder, computeAmount, method, payStatus, button, isPaying, load, pay }
}
