/*
 * Holds the rules for paying with compute: the rate, the cap for a single order and the monthly
 * quota. Amounts are counted in fen and turned into compute units only for the answer. The quota
 * is not stored but summed from the member's pay orders each time.
 */
import Big from 'big.js'
import { amountOf } from '../assets/book'
import type { Member } from '../core/accounts'
import { defineArea } from '../core/area'
import type { World } from '../core/world'
import { PAY_STATUS, payOrdersOf, type StoredPayOrder } from './ledger'

/** Charged on top when compute pays a whole order. */
export const COMPUTE_FEE_RATE = 0.05

const DEFAULT_MAX_RATE = 10
const MONTHLY_QUOTA_FEN = 200_000

/** Top-ups, film tickets and parcels share a monthly quota; mall orders have none. */
export const countsAgainstQuota = ({ orderType }: StoredPayOrder) => [1, 2, 3, 5].includes(orderType)

/** One unit of compute covers one yuan. */
export const computeFor = (fen: number) => Big(fen).div(100)

/**
 * A fixed maximum wins over the rate, even when it is 0. Otherwise the share is rounded down: 10
 * percent of 3655 fen is 365.
 */
export const computeCap = ({ price, computeComboMaxDeductPrice, computeComboMaxRate }: StoredPayOrder) =>
  computeComboMaxDeductPrice ?? Math.floor((price * (computeComboMaxRate ?? DEFAULT_MAX_RATE)) / 100)

/**
 * Waiting orders reserve quota before they are paid; an order in any other status gives its share
 * back.
 */
const USES_QUOTA = [PAY_STATUS.WAITING, PAY_STATUS.PAID]

/** In fen. */
export function remainingQuota(world: World, member: Member, apartFrom?: StoredPayOrder) {
  // The order passed as apartFrom is skipped by identity, so its own deduction does not count
  // against it.
  const counted = payOrdersOf(world, member).filter(payOrder => countsAgainstQuota(payOrder) && payOrder !== apartFrom)
  // Deductions of 5,000 and 20,000 fen leave 175,000. An order without a compute part takes
  // nothing.
  return counted
    .filter(({ status }) => USES_QUOTA.includes(status))
    .reduce((left, { payment }) => left - (payment?.computeDeductPrice ?? 0), MONTHLY_QUOTA_FEN)
}

export default defineArea({
  operations: {
    'GET /recharge/order/compute-pay/overview': ({ world, member, query }) => ({
      enabled: true,
      comboMaxRate: DEFAULT_MAX_RATE,
      comboMaxRateIdentity: '普通会员',
      nextComboMaxRate: 20,
      nextComboMaxRateIdentity: '黄金会员',
      quotaLimited: query.quotaType !== 'MALL',
      monthlyQuota: computeFor(MONTHLY_QUOTA_FEN).toFixed(),
      remainingQuota: computeFor(remainingQuota(world, member)).toFixed(),
      availableCompute: member.user.energyAssets.computeAvailable,
      frozenCompute: amountOf(world, member, 'compute', 'frozen').toFixed(),
      feeRate: COMPUTE_FEE_RATE,
    }),
  },
})
