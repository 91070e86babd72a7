// The fee comes on top of what is sent. A collector's daily quota is free of it, and the quantum computer lessens it.
import Big from 'big.js'
import type { ComputeTransfer, TransferMaxAmount, TransferQuote } from '@/tamsel/api/energy/asset'
import { amountOf, credit, debit } from '../../assets/book'
import { type Member, members } from '../../core/accounts'
import { type Call, defineArea, findById, refuse } from '../../core/area'
import { midnight } from '../../core/clock'
import { nextId, type World } from '../../core/world'
import { feeDiscountOf, spendFeeDiscount } from '../quantum/fees'
import { activeCollectorOf, quotaOf } from './collectors'
import { oncePerKey } from './once'

const FEE_RATE = '0.05'
const SUBSIDY = { bizType: 'COLLECTOR_SUBSIDY', category: 'SUBSIDY' } as const

/**
 * With an amount of 100, a remaining quota of 40 and no discount, 40 goes free, the other 60 bear
 * a fee of 3, the total is 103 and the effective rate 0.03. The amount must not be zero, because
 * the rate divides by it.
 */
function costOf(world: World, sender: Member, amount: Big) {
  const collector = activeCollectorOf(world, sender)
  const quota = collector ? quotaOf(world, collector).remaining : Big(0)
  const preferential = amount.lt(quota) ? amount : quota
  const fullFee = amount.minus(preferential).times(FEE_RATE)
  const fee = fullFee.minus(feeDiscountOf(world, sender, fullFee))
  return {
    collector,
    quota,
    preferential,
    fullFee,
    fee,
    feeRate: fee.div(amount).round(6).toFixed(),
    total: amount.plus(fee),
  }
}

/** The largest whole amount whose debit fits, by halving: the fee has steps where a quota ends. */
function maxAmountOf(world: World, sender: Member) {
  const available = amountOf(world, sender, 'compute')
  let fits = Big(0)
  // The search keeps fits affordable and tooMuch out of reach. One above the whole balance is a
  // valid start as long as the fee is not negative. A balance below 1 skips the loop and yields 0.
  let tooMuch = available.round(0, Big.roundDown).plus(1)
  while (tooMuch.minus(fits).gt(1)) {
    // The gap is at least 2 here, so the middle lies strictly between both ends. Each pass
    // therefore narrows the range, and costOf never receives zero. With 100 available and no quota
    // or discount the search ends at 95, which costs 99.75, as 96 would cost 100.80.
    const middle = fits.plus(tooMuch).div(2).round(0, Big.roundDown)
    if (costOf(world, sender, middle).total.lte(available)) fits = middle
    else tooMuch = middle
  }
  return fits
}

/**
 * Quote and transfer both take their terms from here, so the same checks and the same arithmetic
 * stand behind the preview and the booking.
 */
function termsOf({ world, member, body }: Call<ComputeTransfer>) {
  // Zero, signs, fractions and leading zeros are refused before the amount reaches the division in
  // costOf.
  if (!/^[1-9]\d*$/.test(body.amount)) refuse(400, '传输算力须为正整数')
  const receiver = findById(members(world), body.receiverUserId) ?? refuse(1_020_002_001, '接收用户不存在')
  if (receiver === member) refuse(1_020_002_002, '不能向自己传输算力')
  if (receiver.disabled) refuse(1_020_002_003, '接收用户已被禁用')
  const amount = Big(body.amount)
  const cost = costOf(world, member, amount)
  return {
    ...cost,
    receiver,
    amount,
    senderSubsidy: cost.collector && cost.preferential.times(cost.collector.level.subsidyRate),
    receiverSubsidy: amount.times(activeCollectorOf(world, receiver)?.level.receiverIncomeRate ?? 0),
  }
}

/**
 * Nothing is booked here. A balance that is too small is reported by balanceSufficient, and
 * availableAfter may then be negative.
 */
function quote(call: Call<ComputeTransfer>): TransferQuote {
  const { amount, fee, feeRate, total, quota, preferential, senderSubsidy, receiverSubsidy } = termsOf(call)
  const available = amountOf(call.world, call.member, 'compute')
  return {
    availableCompute: available.toFixed(),
    feeRate,
    feeAmount: fee.toFixed(),
    totalDebitAmount: total.toFixed(),
    receivedAmount: amount.toFixed(),
    availableAfter: available.minus(total).toFixed(),
    balanceSufficient: available.gte(total),
    preferentialAmount: preferential.toFixed(),
    excessAmount: amount.minus(preferential).toFixed(),
    baseFeeRate: FEE_RATE,
    dailyRemainingQuota: quota.toFixed(),
    collectorSubsidyAmount: senderSubsidy?.toFixed() ?? null,
    collectorIncomeAmount: receiverSubsidy.toFixed(),
  }
}

function transfer(call: Call<ComputeTransfer>) {
  const { world, member: sender } = call
  // The terms must be settled before the bookings below, which change the balance and use up the
  // discount and the quota that the terms were worked out from.
  const { receiver, amount, total, fullFee, collector, preferential, senderSubsidy, receiverSubsidy } = termsOf(call)
  // One id ties together the debit, both credits, the spent discount and the later subsidy.
  const bizId = nextId(world)
  const business = { bizType: 'COMPUTE_TRANSFER', category: 'TRANSFER', bizId } as const
  const fromSender = { bizId, counterpartyUserId: sender.id }

  debit(world, sender, { compute: total }, { ...business, name: '转出算力', counterpartyUserId: receiver.id })
  // This takes the fee before the discount, the same figure that costOf gave to feeDiscountOf.
  spendFeeDiscount(world, sender, fullFee, bizId)
  // Only the part that went free is recorded, and quotaOf subtracts it from what remains for the
  // day.
  collector?.quotaUses.push({ amount: preferential, time: world.now() })
  credit(world, receiver, { compute: amount }, { ...business, ...fromSender, name: '转入算力' })
  credit(world, receiver, { compute: receiverSubsidy }, { ...SUBSIDY, ...fromSender, name: '收藏家受让补贴' })

  // The sender's subsidy is credited later, at midnight, but its amount is fixed now. A change of
  // level in between does not alter it.
  const time = midnight(world.now(), 1)
  world.at(time, () =>
    credit(world, sender, { compute: senderSubsidy }, { ...SUBSIDY, name: '收藏算力补贴', bizId, time }),
  )
}

export default defineArea({
  operations: {
    'GET /energy/asset/compute-transfer/max-amount': ({ world, member }): TransferMaxAmount => ({
      maxTransferAmount: maxAmountOf(world, member).toFixed(),
      feeRate: costOf(world, member, Big(1)).feeRate,
    }),

    'POST /energy/asset/compute-transfer/quote': quote,

    'POST /energy/asset/compute-transfer': oncePerKey(transfer),
  },
})
