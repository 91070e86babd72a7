import Big from 'big.js'
import { type CapabilityEstimate, ThirdPartyApi } from '@/biz/studio/api'
import { amountOf, decimalOf } from '@/tamsel/helper/number'
import type { CreationForm } from './form'
import { type DialoguePair, dialoguePairs, isEveryImagePaired } from './media-lists'
import { buildCapabilityOrderRequest, ownEstimateQuery } from './order'
import type { CreationRules } from './rules'

/** A dialogue is one order for each pair, so its price is the sum of theirs. */
export async function askEstimate(rules: CreationRules, form: CreationForm) {
  if (!rules.hasCapability) return ThirdPartyApi.estimateAmount(ownEstimateQuery(rules, form))
  const ask = (pair?: DialoguePair) =>
    ThirdPartyApi.estimateCapabilityAmount(buildCapabilityOrderRequest(rules, form, pair))
  if (!rules.isDialogueFeature || !isEveryImagePaired(form)) return ask()
  const answers = await Promise.all(dialoguePairs(form).map(ask))
  const sum = answers.reduce((total, answer) => total.plus(amountOf(answer?.computeAmount ?? answer?.amount)), Big(0))
  return { assetType: 'COMPUTE', amount: sum.toFixed() }
}

/** What another count will cost, for the moment until the backend has said so. */
export function scaledEstimate(estimate: CapabilityEstimate, count: number, formerCount: number): CapabilityEstimate {
  const scaled = (amount: CapabilityEstimate['amount']) =>
    decimalOf(amount)?.times(count).div(formerCount).round(6).toFixed() ?? amount
  const { amount, originalAmount, memberAmount } = estimate
  return {
    ...estimate,
    amount: scaled(amount),
    originalAmount: scaled(originalAmount),
    memberAmount: scaled(memberAmount),
  }
}
