import Big from 'big.js'
import { normalizePhone } from '@/biz/recharge/account'
import { couponDeduction } from '@/biz/recharge/coupon'
import { isSameAmount, numberOf } from '@/biz/recharge/pricing'
import type { StoredRechargeCoupon } from '@/tamsel/api/coupon'
import type { ComputePayOverview } from '@/tamsel/api/recharge'
import { amountOf, decimalOf } from '@/tamsel/helper/number'
import { textOf } from '@/tamsel/helper/text'
import type { RechargeOrderDraft } from '@/tamsel/stores/order'

/** The page can be opened without a draft. */
export type Draft = Partial<RechargeOrderDraft>

export const orderAmountOf = ({ noramlPrice, cash }: Draft) => numberOf(noramlPrice || cash)

/** The coupon that applies: the stored one, else the draft's own, if it was chosen for this number and amount. */
export function applicableCoupon(draft: Draft, stored?: StoredRechargeCoupon) {
  const coupon = stored?.id ? stored : draft.selectedCoupon
  if (!coupon?.id) return undefined
  const amount = orderAmountOf(draft)
  const wasChosenOnForm = coupon !== stored || coupon.sourcePage === 'recharge-index'
  const fitsAmount = wasChosenOnForm || amount === 0 || isSameAmount(coupon.orderAmount, amount)
  return fitsAmount && textOf(coupon.rechargeMobile) === normalizePhone(draft.phone) ? coupon : undefined
}

/** The backend's own figure for a coupon holds when it differs from ours only by rounding. */
export function payAmountOf(orderAmount: number, coupon?: StoredRechargeCoupon) {
  const base = amountOf(orderAmount).minus(coupon ? couponDeduction(coupon, orderAmount) : 0)
  const quoted = decimalOf(coupon?.payAmount)
  const amount = quoted && isSameAmount(quoted, base) ? Math.min(quoted.toNumber(), orderAmount) : base
  return amountOf(amount).round(2).toNumber()
}

const percentOf = (value: unknown) => Math.min(100, numberOf(value))

function nextTierText(overview: ComputePayOverview, rate: number) {
  if (numberOf(overview.nextComboMaxRate) > rate && rate < 100) {
    const identity = textOf(overview.nextComboMaxRateIdentity) || '更高身份'
    return `，升级为${identity}可抵扣${percentOf(overview.nextComboMaxRate)}%`
  }
  // Even `null` says that the backend has looked for a higher identity.
  return 'nextComboMaxRate' in overview ? '，已达最高抵扣' : ''
}

/** An estimate only: compute is chosen, and deducted, at the cashier. Empty when none can be used. */
export function computeDeductionText(overview: ComputePayOverview | undefined, orderAmount: number) {
  const rate = percentOf(overview?.comboMaxRate)
  if (!overview || rate <= 0) return ''
  const identity = textOf(overview.comboMaxRateIdentity)
  const share = identity ? `当前身份${identity}可抵扣${rate}%` : `算力抵扣${rate}%`
  const maxDeductAmount = Big(rate).times(amountOf(orderAmount)).div(100).round(2)
  return `${share}${nextTierText(overview, rate)}（约￥${maxDeductAmount}）`
}
