/*
 * Works out what was paid for a recharge order, in which unit and through which channel, and what
 * a refund of it looks like. The refund builds on the payment display: when both a channel part
 * and a compute part are known, the refund is split in their proportion, otherwise it is one
 * amount in one unit. Missing amounts count as 0 throughout, and the splitting is done in decimals
 * so that the parts add up.
 */
import Big from 'big.js'
import { POINT_PAY_TYPES, type RechargeOrder, type RechargeOrderPayment } from '@/tamsel/api/recharge'
import { amountOf } from '@/tamsel/helper/number'
import { firstPresent, textOf } from '@/tamsel/helper/text'
import { numberOf } from './pricing'

const COMPUTE = '算力'
const YUAN = '元'

export interface RechargePaymentDisplay {
  /** Paid partly in compute and partly through a channel. */
  combo: boolean
  channelName: string
  /**
   * Both parts are 0 unless the payment is a combo, and the refund relies on that to tell the two
   * kinds apart.
   */
  channelPaidAmount: number
  computePaidAmount: number
  total: number
  fee: number
  /** Of `total` and `fee`. */
  unit: string
  /**
   * True whenever compute is involved, even if the fee is 0.
   */
  showFee: boolean
}

export const isComputeChannel = (order: RechargeOrderPayment) => order.payChannelCode === 'compute'

export function rechargePaymentDisplay(order: RechargeOrderPayment): RechargePaymentDisplay {
  const fee = numberOf(order.paymentFee)
  if (order.comboPayment) {
    return {
      combo: true,
      channelName:
        order.channelPaymentDesc || (textOf(order.payChannelCode).startsWith('wallet') ? '钱包余额' : '支付宝'),
      channelPaidAmount: numberOf(order.channelPaidAmount),
      computePaidAmount: numberOf(order.computePaidAmount),
      total: numberOf(firstPresent(order.paymentTotal, order.computePaidAmount)),
      fee,
      unit: COMPUTE,
      showFee: true,
    }
  }
  // Either sign is enough here, whereas `isComputeChannel` goes by the channel code alone.
  const isComputePaid = isComputeChannel(order) || order.paymentUnit === COMPUTE
  return {
    combo: false,
    channelName: order.channelPaymentDesc || '支付渠道',
    channelPaidAmount: 0,
    computePaidAmount: 0,
    total: numberOf(firstPresent(order.paymentTotal, order.paymentAmount, order.payAmount)),
    fee,
    unit: isComputePaid ? COMPUTE : order.paymentUnit || YUAN,
    showFee: isComputePaid,
  }
}

function refundUnit(order: RechargeOrderPayment) {
  if (isComputeChannel(order)) return COMPUTE
  return POINT_PAY_TYPES.includes(Number(order.payType)) ? '积分' : YUAN
}

/** Each part comes back the way it was paid: 23.75 of 42.75元 and 4.75算力 → "21.37元 + 2.38算力" */
function comboRefund(refunded: number, { channelPaidAmount, computePaidAmount }: RechargePaymentDisplay) {
  // The two units are added one to one. The caller makes sure that neither part is 0, as the sum
  // is divided by below.
  const paid = Big(channelPaidAmount).plus(computePaidAmount)
  // A refund of 0, or one that reaches the sum paid, is shown as the whole payment, so no part
  // exceeds what was paid.
  const total = refunded > 0 && paid.gt(refunded) ? Big(refunded) : paid
  // The cash is rounded down and compute takes the remainder, so nothing is lost: 23.75 × 42.75 /
  // 47.5 = 21.375 gives 21.37, and 23.75 − 21.37 leaves 2.38.
  const cash = total.times(channelPaidAmount).div(paid).round(2, Big.roundDown)
  return `${cash}${YUAN} + ${total.minus(cash)}${COMPUTE}`
}

/** A refund, expected or made: what the backend names, else all that was paid. */
export function refundDisplay(order: RechargeOrderPayment) {
  const payment = rechargePaymentDisplay(order)
  const isCompute = isComputeChannel(order)
  const channel = isCompute ? '算力支付' : order.payChannelCodeDesc || '原支付渠道'
  const named = numberOf(firstPresent(order.refundAmount, order.refundPrice))
  // An order marked as combo whose parts are not both known falls through to the single amount.
  if (payment.channelPaidAmount && payment.computePaidAmount)
    return { amount: comboRefund(named, payment), channel: `${channel}和${COMPUTE}` }
  // For compute, `payAmount` is passed over in favour of the total: 99.75 rather than 95 when both
  // are given.
  const paid = firstPresent(isCompute ? undefined : order.payAmount, order.paymentTotal, order.paymentAmount)
  return { amount: `${named > 0 ? named : numberOf(paid)}${refundUnit(order)}`, channel }
}

/** The part of the face value that has not arrived, exact to the fen. */
export const uncreditedAmount = ({ costPrice, successPrice }: Pick<RechargeOrder, 'costPrice' | 'successPrice'>) =>
  amountOf(costPrice).minus(amountOf(successPrice)).round(2).toNumber()
