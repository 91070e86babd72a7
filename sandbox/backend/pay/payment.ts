/*
 * Turns the payer's choice into a payment and freezes the member's share of it. `planPayment`
 * works out the deductions and what is left for the channel, refusing a choice that breaks the
 * order's limits. `beginPayment` then checks that the member has enough, and changes the hold and
 * the order's `payment` only after that.
 */
import Big from 'big.js'
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import type { PayParams } from '@/tamsel/api/pay/order'
import { NOT_ENOUGH, refuseShortage } from '../assets/book'
import { refuse } from '../core/area'
import type { World } from '../core/world'
import { offers } from './channel'
import { COMPUTE_FEE_RATE, computeCap, computeFor, countsAgainstQuota, remainingQuota } from './compute'
import { hold, type Payment, type StoredPayOrder } from './ledger'

type Choice = PayParams & { channelCode: PayChannelCode }

const BAD_DEDUCTION = 1007002010

/**
 * Both ends are included; fractions and values that are not numbers fail.
 */
const isWholeBetween = (fen: number, least: number, most: number) =>
  Number.isInteger(fen) && least <= fen && fen <= most

function beanDeduction({ app, price }: StoredPayOrder, { usePlimbit, plimbitDeductPrice = 0 }: Choice) {
  if (!usePlimbit) return 0
  if (!app.comboPayEnabled) refuse(BAD_DEDUCTION, '该订单不支持Plimbit抵扣')
  // Rounded down to a whole fen: at a rate of 20, a price of 5000 allows 1000. Without a fixed
  // maximum the rate alone limits it.
  const cap = Math.min(Math.floor((price * app.comboPayMaxRate) / 100), app.maxPlimbitDeductPrice ?? price)
  return isWholeBetween(plimbitDeductPrice, 1, cap)
    ? plimbitDeductPrice
    : refuse(BAD_DEDUCTION, 'Plimbit抵扣金额超出范围')
}

function computeDeduction(world: World, payOrder: StoredPayOrder, choice: Choice) {
  const isPure = choice.channelCode === 'compute'
  if (!isPure && !choice.useCompute) return 0
  if (!offers(payOrder.app, 'compute')) refuse(BAD_DEDUCTION, '该订单不支持算力抵扣')
  // Compute alone must cover the full price. Otherwise a missing amount counts as 0, which is
  // refused below because the least is 1 even when no minimum is set.
  const fen = isPure ? payOrder.price : (choice.computeDeductPrice ?? 0)
  if (!isWholeBetween(fen, payOrder.computeComboMinDeductPrice || 1, computeCap(payOrder)))
    refuse(BAD_DEDUCTION, isPure ? '该商品未配置纯算力支付' : '算力抵扣金额超出订单范围')
  if (countsAgainstQuota(payOrder) && fen > remainingQuota(world, payOrder.member, payOrder))
    refuse(NOT_ENOUGH, '本月算力额度不足')
  return fen
}

function planPayment(world: World, payOrder: StoredPayOrder, choice: Choice): Payment {
  const { channelCode } = choice
  const beanDeductPrice = beanDeduction(payOrder, choice)
  const computeDeductPrice = computeDeduction(world, payOrder, choice)
  if (beanDeductPrice && computeDeductPrice) refuse(BAD_DEDUCTION, 'Plimbit与算力不能同时抵扣')

  const channelPrice = payOrder.price - beanDeductPrice - computeDeductPrice
  const needsNoCash = channelCode === 'plimbit' || channelCode === 'compute'
  // Works both ways: beans or compute as the channel must leave 0, and other channels must have
  // something left to pay. With 1000 in beans on a price of 5000, `plimbit` is refused because
  // 4000 remains.
  if (needsNoCash !== (channelPrice === 0)) refuse(BAD_DEDUCTION, '抵扣金额与支付方式不符')

  const compute = computeFor(computeDeductPrice)
  // The fee applies when compute pays alone, not when it is a deduction.
  const fee = compute.times(channelCode === 'compute' ? COMPUTE_FEE_RATE : 0)
  // Part of a bean is charged as a whole one, while compute keeps its exact decimals as a string.
  const taken = {
    balance: channelCode === 'wallet' ? channelPrice : 0,
    beans: Math.ceil((beanDeductPrice * payOrder.app.comboPayPlimbitPerYuan) / 100),
    compute: compute.plus(fee).toFixed(),
  }
  return { channelCode, channelPrice, computeDeductPrice, taken }
}

/** Takes the member's share of a payment, in exchange for what an earlier attempt took. A refusal changes nothing. */
export function beginPayment(world: World, payOrder: StoredPayOrder, choice: Choice) {
  const payment = planPayment(world, payOrder, choice)
  const { taken } = payment
  const { balance = 0, beans = 0, compute = 0 } = payOrder.held ?? {}
  // Only the difference has to be available, since the earlier hold is about to be released. Going
  // from 1000 beans to 900 asks for -100.
  refuseShortage(world, payOrder.member, {
    balance: taken.balance - balance,
    beans: taken.beans - beans,
    compute: Big(taken.compute).minus(compute),
  })
  // Releases the old hold and freezes the new one, so it has to come after the last possible
  // refusal.
  hold(payOrder, taken)
  payOrder.payment = payment
  return payment
}
