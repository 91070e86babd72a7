import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import type { PayParams } from '@/tamsel/api/pay/order'
import type { Id } from '@/tamsel/request'
import { type ComputeTerms, minimumFault, splitComputePayment } from './compute'
import type { PayMethod } from './methods'

export interface PaymentChoice {
  methods: PayMethod[]
  method?: PayMethod
  /** Both deductions as confirmed, in fen. The method decides which of them applies. */
  beanDeduction: number
  computeDeduction: number
  compute: ComputeTerms
  merchantOrderId?: Id
  rechargeOrderId?: Id
}

/** What a press on the pay button does. */
export type PaymentPlan =
  | { action: 'launch'; channel: PayChannelCode; params: PayParams }
  /** A transfer to the personal QR code, proven by a screenshot. */
  | { action: 'prove'; params: PayParams }
  | { action: 'refuse'; reason: string }

const refuse = (reason: string): PaymentPlan => ({ action: 'refuse', reason })

/** Beans rest while a compute method is chosen. */
export const beansApply = (method?: PayMethod) => !method || method.kind === 'cash'

export function cashDue({ method, beanDeduction, computeDeduction, compute }: PaymentChoice) {
  const deduction = beansApply(method) ? beanDeduction : method?.kind === 'combination' ? computeDeduction : 0
  return Math.max(0, compute.price - deduction)
}

export const isBeanOnly = (choice: PaymentChoice) =>
  beansApply(choice.method) && choice.beanDeduction > 0 && cashDue(choice) === 0

/** The wallet is the one channel that goes without the top-up's id. */
export const channelParams = (channel: PayChannelCode, params: PayParams, rechargeOrderId: Id = '') =>
  channel === 'wallet' ? params : { ...params, rechargeOrderId }

function launch(channel: PayChannelCode, params: PayParams, { rechargeOrderId }: PaymentChoice): PaymentPlan {
  return { action: 'launch', channel, params: channelParams(channel, params, rechargeOrderId) }
}

function planCombination(choice: PaymentChoice, channel: PayChannelCode): PaymentPlan {
  const { methods, computeDeduction, compute, merchantOrderId } = choice
  const fault = minimumFault(computeDeduction, compute)
  if (fault) return refuse(fault)
  const split = splitComputePayment(compute.price, computeDeduction, compute.allowsPure, channel)
  if ('refusal' in split) return refuse(split.refusal)
  if (split.channel === 'personal_qr') return { action: 'prove', params: split.params }
  if (channel === 'personal_qr') return launch('compute', {}, choice)

  const pure = methods.find(({ kind }) => kind === 'compute')
  if (split.channel === 'compute' && pure?.disabled) return refuse(pure.disabledReason || '可用算力不足')
  return launch(split.channel, { ...split.params, merchantOrderId }, choice)
}

export function planPayment(choice: PaymentChoice): PaymentPlan {
  const { method, beanDeduction, merchantOrderId } = choice
  const beans = beanDeduction > 0 ? { usePlimbit: true, plimbitDeductPrice: beanDeduction } : { usePlimbit: false }
  if (isBeanOnly(choice)) return { action: 'launch', channel: 'plimbit', params: { ...beans, merchantOrderId } }
  if (!method) return refuse('请选择支付方式')
  if (method.kind === 'combination') return planCombination(choice, method.channelValue)
  if (method.kind === 'compute') return launch('compute', { merchantOrderId }, choice)
  if (method.channelValue === 'personal_qr') return { action: 'prove', params: {} }
  return launch(method.channelValue, { ...beans, merchantOrderId }, choice)
}

/** Whether the pay button may be pressed for this choice. A press without a method is answered by a toast. */
export function canPay(choice: PaymentChoice) {
  const { methods, method, computeDeduction, compute } = choice
  if (method?.disabled) return false
  if (method?.kind === 'combination' && minimumFault(computeDeduction, compute)) return false
  return cashDue(choice) === 0 || methods.some(({ disabled }) => !disabled)
}

/** What to transfer to the personal QR code. Beans are not sent with a transfer, so they take nothing off. */
export const transferAmount = (choice: PaymentChoice, askedByChannel: number) =>
  choice.method?.kind === 'combination' ? cashDue(choice) : Math.max(0, askedByChannel) || choice.compute.price
