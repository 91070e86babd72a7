/*
 * Turns the backend's pledge answer into a state the page can rely on, and that state into the one
 * button it shows. Amounts stay decimal strings made by big.js, which avoids floating-point error.
 * An absent answer gives an unpledged state without amount or permission, so nothing can be
 * pledged on missing data.
 */
import Big from 'big.js'
import type { MerchantPledge } from '@/tamsel/api/energy/merchant-onboarding'
import { amountOf } from '@/tamsel/helper/number'

const PLEDGE_STATUSES = ['NOT_PLEDGED', 'PLEDGED', 'INCONSISTENT'] as const

/**
 * Without an argument, toFixed writes plain digits and no exponent.
 */
const nonNegativeNumber = (value: unknown) => amountOf(value).toFixed()

export function normalizePledgeStatus(answer?: MerchantPledge | null) {
  const status = PLEDGE_STATUSES.find(known => known === answer?.status) ?? 'NOT_PLEDGED'
  // An amount of '1000.000' becomes '1000'. Zero or less becomes null, which the button shows as
  // unavailable.
  const amount = amountOf(answer?.pledgeAmount)
  return {
    status,
    pledgeAmount: amount.gt(0) ? amount.toFixed() : null,
    availableBalance: nonNegativeNumber(answer?.availableBalance),
    pledgedBalance: nonNegativeNumber(answer?.pledgedBalance),
    canPledge: status === 'NOT_PLEDGED' && answer?.canPledge === true,
  }
}

export type MerchantPledgeStatus = ReturnType<typeof normalizePledgeStatus>

/** "1234567.1234567" → "1,234,567.123457" */
export const formatComputeAmount = (value: unknown) =>
  amountOf(value)
    .round(6, Big.roundHalfUp)
    .toFixed()
    .replace(/^\d+/, whole => whole.replace(/\B(?=(\d{3})+$)/g, ','))

export interface MerchantButtonState {
  type: 'LOGIN' | 'LOADING' | 'SUBMITTING' | 'CONTACT' | 'PLEDGE' | 'INSUFFICIENT'
  label: string
  disabled: boolean
}

/**
 * The first match wins, so the order matters: a visitor is asked to sign in even while a read
 * runs, and a made pledge leads to customer service whatever its amount.
 */
export function resolveMerchantButton(
  { status, pledgeAmount, canPledge }: MerchantPledgeStatus,
  { isLogin, loading, submitting }: { isLogin: boolean; loading?: boolean; submitting?: boolean },
): MerchantButtonState {
  if (!isLogin) return { type: 'LOGIN', label: '登录后封存算力入驻', disabled: false }
  if (loading) return { type: 'LOADING', label: '正在查询算力余额…', disabled: true }
  if (submitting) return { type: 'SUBMITTING', label: '封存处理中…', disabled: true }
  if (status === 'PLEDGED') return { type: 'CONTACT', label: '联系客服开通商家账户', disabled: false }
  if (status === 'INCONSISTENT') return { type: 'CONTACT', label: '联系客服处理封存状态', disabled: false }
  if (!pledgeAmount) return { type: 'LOADING', label: '封存金额暂不可用', disabled: true }
  if (canPledge) return { type: 'PLEDGE', label: `立即封存 ${pledgeAmount} 算力`, disabled: false }
  return { type: 'INSUFFICIENT', label: `可用算力不足 ${pledgeAmount}`, disabled: true }
}
