import { computed, reactive, ref, shallowRef } from 'vue'
import { onUnload } from '@/kit/pages'
import { offerStorage, peekStorage } from '@/kit/storage'
import { type EnabledChannels, getEnableChannelCodeList, getEnableChannelCodeList2 } from '@/tamsel/api/pay/channel'
import { PayOrderType } from '@/tamsel/api/pay/order'
import { type ComputePayOverview, getComputePayOverview } from '@/tamsel/api/recharge'
import { isBenefitOrderType } from '@/tamsel/platform/pay/order-types'
import { type Answer, answerOf, payloadOf } from '@/tamsel/request'
import { beanTerms, type PlimbitDeduction, takesBeans } from './beans'
import { type ComputeDeduction, computeDeduction, computeQuotaQuery, computeTerms } from './compute'
import { defaultPayment, payOrderMethods } from './methods'
import type { PaymentChoice } from './payment-plan'
import type { useBalances } from './use-balances'
import type { CashierOrder } from './use-pay-order'
import type { Proof } from './use-proof'

/** The cashier goes on with what it can offer without these settings. */
async function settingsOf<Data>(call: Promise<Answer<Data>>, logText: string) {
  const answer = await answerOf(call)
  if (!answer) console.error(`[pay] ${logText}`)
  return payloadOf(answer)
}

/** The methods and deductions that a pay order offers, and what the user has picked of them. */
export function usePaymentChoice(order: CashierOrder, balances: ReturnType<typeof useBalances>, proof: Proof) {
  const overview = shallowRef<ComputePayOverview>()
  const channels = shallowRef<EnabledChannels>()
  const payment = ref('')
  const beanDeduct = ref<PlimbitDeduction>()
  const computeDeduct = ref<ComputeDeduction>({ mode: 'max', customYuan: '' })

  const computeFacts = computed(() => ({
    orderType: order.orderType,
    overview: overview.value,
    availableCompute: balances.availableCompute,
  }))
  const compute = computed(() => computeTerms({ ...computeFacts.value, order: order.record ?? {} }))
  const methods = computed(() =>
    payOrderMethods({
      ...computeFacts.value,
      channels: channels.value?.channelList ?? [],
      personalQr: proof.config,
      walletBalance: balances.wallet ?? 0,
      compute: compute.value,
      hasBusinessOrder: Boolean(order.rechargeOrderId || order.merchantOrderId),
    }),
  )
  const beans = computed(() => {
    const settings = takesBeans(order.orderType, order.identity.pointOrder) ? [order.record, channels.value] : []
    return beanTerms(compute.value.price, balances.beans, settings)
  })
  const current = computed<PaymentChoice>(() => ({
    methods: methods.value,
    method: methods.value.find(({ value }) => value === payment.value),
    beanDeduction: Math.min(beanDeduct.value?.fen ?? 0, beans.value.usable),
    computeDeduction: computeDeduction(computeDeduct.value, compute.value),
    compute: compute.value,
    merchantOrderId: order.merchantOrderId,
    rechargeOrderId: order.rechargeOrderId,
  }))

  const quota = computed(() => computeQuotaQuery(order.orderType, order.merchantOrderId))
  /** A way to pay may be missing, or seem too dear, only because not everything has loaded. */
  const isIncomplete = computed(
    () => !channels.value || (quota.value && !overview.value) || proof.isConfigLost || balances.wallet === undefined,
  )

  function askForChannels() {
    const { record, orderType, merchantOrderId } = order
    if (record?.appId) return getEnableChannelCodeList2(record.appId)
    const type = isBenefitOrderType(orderType) ? PayOrderType.RIGHTS_PRODUCT : orderType
    return getEnableChannelCodeList({ type, merchantOrderId })
  }

  /** What gets no answer stays as it was known. */
  async function load() {
    const [latestOverview, latestChannels] = await Promise.all([
      quota.value ? settingsOf(getComputePayOverview(quota.value), '获取算力支付配置失败') : undefined,
      settingsOf(askForChannels(), '获取普通支付渠道失败'),
    ])
    overview.value = latestOverview ?? overview.value
    channels.value = latestChannels ?? channels.value
  }

  /** Holds the chosen transfer until its payer leaves the cashier: the phone may end the app while they make it. */
  const transferKey = () => `transfer-for-${order.id}`

  function choose(value: string) {
    payment.value = value
    offerStorage(transferKey(), current.value.method?.channelValue === 'personal_qr' ? value : undefined)
  }

  onUnload(() => offerStorage(transferKey(), undefined))

  /** Once everything is known that it depends on: the order's settings, the balances and the code for a transfer. */
  function chooseDefault() {
    const hasProof = proof.review.status !== 'NOT_SUBMITTED'
    const transfer = hasProof ? 'personal_qr' : peekStorage(transferKey())
    // How much was transferred beside compute, only the payer knows.
    const isCombined = transfer && transfer !== 'personal_qr'
    payment.value = isCombined ? '' : defaultPayment(methods.value, order.orderType, Boolean(transfer))
  }

  /** Beans are settled by the pay app that named their terms; everything else by the pay order's. */
  function appIdFor(channel: string) {
    const [own, answered] = [order.record?.appId ?? undefined, channels.value?.appId]
    return channel === 'plimbit' ? answered || own : own || answered
  }

  return reactive({
    overview,
    isIncomplete,
    payment,
    beans,
    beanDeduct,
    computeDeduct,
    current,
    load,
    choose,
    chooseDefault,
    appIdFor,
  })
}
