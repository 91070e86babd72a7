// What the quantum computer takes off a transfer's fee: the level's share of it, as far as the quotas reach.
import Big, { type BigSource } from 'big.js'
import type { Id } from '@/tamsel/request'
import { daysAgo } from '../../assets/period'
import type { Member } from '../../core/accounts'
import type { World } from '../../core/world'
import { computerOf, game, recordEvent, statesOf } from './computer'

const lesser = (one: Big, other: Big) => (one.lt(other) ? one : other)

/** The level's quota starts afresh at midnight. */
export function dailyQuotaOf(world: World, member: Member) {
  const computer = computerOf(world, member)
  const limit = Big(statesOf(computer, world.now()).effective.dailyQuota)
  const used = computer.events
    .filter(({ createdAt }) => daysAgo(createdAt, world.now()) === 0)
    .reduce((sum, { detail }) => sum.plus(detail.decision?.fromDailyQuota ?? 0), Big(0))
  return { limit, used, remaining: limit.minus(lesser(used, limit)) }
}

/** For a quote: it changes nothing. 15 % of a fee of 10 is 1.5; a member without level or quota gets 0. */
export function feeDiscountOf(world: World, member: Member, fee: BigSource) {
  if (!game(world).enabled) return Big(0)
  const computer = computerOf(world, member)
  const share = Big(fee).times(statesOf(computer, world.now()).effective.feeDiscount).round(6, Big.roundDown)
  return lesser(share, dailyQuotaOf(world, member).remaining.plus(computer.gameQuota))
}

/** For the transfer itself: the same amount, taken from the day's quota first and written into the fee records. */
export function spendFeeDiscount(world: World, member: Member, fee: BigSource, transferOrderId: Id) {
  const discount = feeDiscountOf(world, member, fee)
  if (discount.eq(0)) return discount
  const computer = computerOf(world, member)
  const fromDailyQuota = lesser(discount, dailyQuotaOf(world, member).remaining)
  computer.gameQuota = Big(computer.gameQuota).minus(discount.minus(fromDailyQuota)).toFixed()
  const decision = { discountAmount: discount.toFixed(), fromDailyQuota: fromDailyQuota.toFixed() }
  recordEvent(world, member, { eventType: 'FEE_DISCOUNT', detail: { transferOrderId, decision } })
  return discount
}
