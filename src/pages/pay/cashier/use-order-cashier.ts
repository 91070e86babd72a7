import { computed, ref, shallowRef, watch } from 'vue'
import { allowsPersonalQr } from '@/biz/personal-qr/config'
import { onLoad, onShow } from '@/kit/pages'
import { SILENT } from '@/tamsel/api/options'
import { getRechargeOrder, type RechargeOrderAmounts } from '@/tamsel/api/recharge'
import { onSignIn } from '@/tamsel/composables/on-member-change'
import { useAction } from '@/tamsel/composables/use-action'
import { useCountdown } from '@/tamsel/composables/use-countdown'
import { toast } from '@/tamsel/helper/toast'
import { isBenefitOrderType } from '@/tamsel/platform/pay/order-types'
import { dataOf, quietly } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { toastFailure } from './answers'
import { isPhoneOrPowerTopUp, isWalletTopUp } from './order-types'
import { canPay, isBeanOnly, planPayment } from './payment-plan'
import type { OrderQuery } from './query'
import { useBalances } from './use-balances'
import { usePayOrder } from './use-pay-order'
import { usePaymentChoice } from './use-payment-choice'
import { useProof } from './use-proof'
import { LATE_PROOF_TEXT, mainButton } from './view'

/** The cashier for a pay order. */
export function useOrderCashier(query: OrderQuery) {
  const user = useUserStore()
  let holdsDeduction = false
  const balances = useBalances(() => holdsDeduction)
  const order = usePayOrder(query)
  const proof = useProof(order)
  const choice = usePaymentChoice(order, balances, proof)
  const topUp = shallowRef<RechargeOrderAmounts>()
  const isLoading = ref(true)
  /** The backend names no compute, no transfer and no proof to somebody whose session has ended. */
  let isReadAsMember = false

  const payStatus = computed(() => (isLoading.value ? 'checking' : order.payStatus))
  const plan = computed(() => planPayment(choice.current))
  const isByTransfer = computed(() => plan.value.action === 'prove')
  /** Also a combination whose compute covers the whole price: that goes as pure compute, with its fee. */
  const isByCompute = computed(() => plan.value.action === 'launch' && plan.value.channel === 'compute')
  /** Money may have been transferred in time and its proof not: an expired order still takes that proof. */
  const isLateProof = computed(() => payStatus.value === 'expired' && allowsPersonalQr(order.orderType))
  const proofState = computed(() => (isByTransfer.value || isLateProof.value ? proof.state : undefined))
  const button = computed(() =>
    mainButton(payStatus.value, {
      canPay: canPay(choice.current) && !order.isLeaving,
      isBeanOnly: isBeanOnly(choice.current),
      proof: proofState.value,
    }),
  )

  // One clock runs at a time: the end of a transfer's also says that its proof can still be sent.
  const closing = useCountdown(() =>
    payStatus.value === 'payable' && !isByTransfer.value ? order.deadline : undefined,
  )
  const awaitsProof = computed(() => payStatus.value === 'payable' && isByTransfer.value && !proof.state.isSubmitted)
  const msForProof = computed(() => (awaitsProof.value ? Math.max(0, (order.deadline ?? 0) - Date.now()) : 0))

  async function loadTopUp() {
    if (isPhoneOrPowerTopUp(order.orderType) && order.rechargeOrderId)
      topUp.value = await dataOf(getRechargeOrder(String(order.rechargeOrderId), SILENT))
  }

  /** Only the order itself comes first: the payer waits for two answers, however much there is to ask. */
  async function loadOrder() {
    await order.load()
    await Promise.all([loadTopUp(), proof.load(), order.payStatus === 'payable' && choice.load()])
  }

  async function load() {
    isLoading.value = true
    await balances.loadWith(loadOrder())
    if (order.payStatus === 'payable') choice.chooseDefault()
    isReadAsMember = user.isLogin
    isLoading.value = false
  }

  const benefitTakesCash = () => order.confirmBenefitCash().catch(error => toastFailure(error, '权益支付状态查询失败'))

  const { run: pay, busy: isPaying } = useAction(async () => {
    const next = plan.value
    if (!button.value.enabled) return
    if (isBenefitOrderType(order.orderType) && !(await benefitTakesCash())) return
    if (isLateProof.value) return proof.submit({})
    if (next.action === 'refuse') return toast(next.reason)
    holdsDeduction ||= Boolean(next.params.usePlimbit || next.params.useCompute)
    if (next.action === 'prove') return proof.submit(next.params, choice.appIdFor('personal_qr'))
    return order.launch(next.channel, next.params, choice.appIdFor(next.channel))
  })

  function endProofTime() {
    order.payStatus = 'expired'
    toast(LATE_PROOF_TEXT)
  }

  watch(closing.isOver, isOver => {
    if (isOver) order.payStatus = 'expired'
  })
  order.watchForPayment(
    () => !isLoading.value && (isWalletTopUp(order.orderType) || isByTransfer.value || proof.state.isSubmitted),
    proof.noticeRefusal,
  )
  onLoad(load)
  onShow(() => payStatus.value === 'payable' && !holdsDeduction && quietly(choice.load))
  // What a member was about to pay when their session ended stays as they chose it.
  onSignIn(() => (payStatus.value === 'payable' && isReadAsMember) || load())

  return {
    balances,
    order,
    proof,
    choice,
    topUp,
    payStatus,
    isByTransfer,
    isByCompute,
    proofState,
    button,
    closing,
    msForProof,
    isPaying,
    load,
    pay,
    endProofTime,
  }
}
