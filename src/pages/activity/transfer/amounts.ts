import Big from 'big.js'
import { rateText } from '@/biz/energy/figures'
import type { EnergyAssetAccount, TransferQuote } from '@/tamsel/api/energy/asset'
import type { CollectorMembership } from '@/tamsel/api/energy/collector'
import { expandExponent } from '@/tamsel/api/energy/helpers'
import type { Decimal } from '@/tamsel/api/values'
import { amountOf, decimalOf } from '@/tamsel/helper/number'
import { textOf } from '@/tamsel/helper/text'

export const PLAIN_DECIMAL = /^\d+(\.\d+)?$/
const COMPUTE_TYPES = ['COMPUTE', 'COMPUTE_POWER', 'POWER']
const USUAL_FEE_RATE = '0.05'

/** "3.75" → "3" */
export const wholePartOf = (value: Decimal | undefined) => expandExponent(value).trim().replace(/\..*/, '')

/** Only whole compute can be sent: "0012.5" → "12"; "0" → "". */
export const sanitizeTransferAmount = (typed: string) => wholePartOf(typed.replace(/[^\d.]/g, '')).replace(/^0+/, '')

export function clampToMaxAmount(amount: string, maximum: string) {
  if (!PLAIN_DECIMAL.test(maximum)) throw new Error('最大可转数量返回异常')
  return PLAIN_DECIMAL.test(amount) && Big(amount).gt(maximum) ? maximum : amount
}

export function computeAccountOf(accounts: EnergyAssetAccount[]) {
  const account =
    accounts.find(({ assetType, type, code }) =>
      COMPUTE_TYPES.includes(textOf(assetType ?? type ?? code).toUpperCase()),
    ) ?? accounts[0]
  return {
    balance: account?.availableAmount ?? account?.availableBalance ?? account?.balance ?? account?.amount ?? '0',
    feeRate: account?.transferFeeRate,
  }
}

export const feeRateText = (quote: TransferQuote | undefined, fallbackRate: Decimal | undefined) =>
  rateText(quote?.feeRate ?? quote?.feePercent ?? fallbackRate ?? USUAL_FEE_RATE, 2, '0%')

/** The quote is newer than the membership, so what it says is left of the day's quota counts first. */
export function usedQuotaOf(membership: CollectorMembership, { dailyRemainingQuota }: Partial<TransferQuote>) {
  const [quota, left] = [membership.dailyTransferQuota, dailyRemainingQuota].map(value =>
    decimalOf(value === null ? 0 : value),
  )
  return quota && left ? amountOf(quota.minus(left)).toFixed() : (membership.dailyUsedQuota ?? 0)
}
