/*
 * Turns an estimate and a user's assets into compute amounts and the texts that show them. Just an
 * estimate of asset type COMPUTE has an amount here. The label keeps a missing amount apart from
 * 0, while the plain amounts turn missing and negative values into 0.
 */
import Big from 'big.js'
import { amountOf } from '@/tamsel/helper/number'
import { fieldsOf } from '@/tamsel/helper/record'
import type { CapabilityEstimate } from './api'
import { formatWorkAmount, toFiniteOrNull } from './work-amount'

export interface ComputePriceLabel {
  /** An amount is known. */
  ready: boolean
  isCompute: boolean
  isVip: false
  isMemberFree: false
  originalText: string
  originalLabel: string
  memberText: ''
  memberLabel: ''
}

type Estimate = CapabilityEstimate | null | undefined

const nonNegativeNumber = (value: unknown) => Math.max(0, toFiniteOrNull(value) ?? 0)

const computeAmountOf = (estimate: Estimate) =>
  estimate?.assetType === 'COMPUTE' ? toFiniteOrNull(estimate.computeAmount ?? estimate.amount) : null

export const estimateComputeAmount = (estimate: Estimate) => nonNegativeNumber(computeAmountOf(estimate))

export function availableComputeOf(userInfo: unknown) {
  const { energyAssets, computeAvailable } = fieldsOf(userInfo)
  // The nested balance wins even when it is 0; the top-level one counts just when the nested one
  // is null or undefined.
  return nonNegativeNumber(fieldsOf(energyAssets).computeAvailable ?? computeAvailable)
}

/** Cut as in the cashier: 12.496 must not read as enough for a price of "12.50". */
export const balanceText = (balance: number) => amountOf(balance).toFixed(2, Big.roundDown)

export function buildComputePriceLabel(estimate: Estimate): ComputePriceLabel {
  // An amount of 0 is still ready and reads "0.00算力"; without an amount the texts stay empty.
  const amount = computeAmountOf(estimate)
  const text = amount === null ? '' : `${formatWorkAmount(amount)}算力`
  return {
    ready: amount !== null,
    isCompute: estimate?.assetType === 'COMPUTE',
    isVip: false,
    isMemberFree: false,
    originalText: text,
    originalLabel: text,
    memberText: '',
    memberLabel: '',
  }
}

/** A price that is not nothing never reads "0.00". */
export function formatPriceText(value: unknown) {
  const price = toFiniteOrNull(value)
  if (price === null || price < 0) return '-'
  // 0.004 would round to "0.00", so it is lifted to "0.01"; a true 0 stays "0.00".
  return price > 0 && price < 0.01 ? '0.01' : price.toFixed(2)
}
