/*
 * Turns a stored order into the answer that the client sees. `orderAnswer` works everything out at
 * the moment of the call and stores nothing, so statuses, refund amounts and countdowns follow
 * from the order, its payment and the world's clock. `maskedAnswer` builds on it for lists. Pay
 * orders count in fen, while denominations and credited amounts are in yuan, so amounts are
 * converted here.
 */
import Big from 'big.js'
import dayjs from 'dayjs'
import type { RechargeOrder, RechargeOrderPayment } from '@/tamsel/api/recharge'
import type { World } from '../core/world'
import { computeFor, remainingQuota } from '../pay/compute'
import { REVIEW_STATUS } from '../pay/ledger'
import { AUTO_REFUND_MS, isShort, refundShare, STATUS, type StoredOrder } from './lifecycle'
import { ORDER_TYPE } from './product'

const PAY_STATUS = { UNPAID: 0, PAID: 1, CLOSED: 2, PROOF_IN_REVIEW: 3 }
const AFTER_SALE = { NONE: 0, IN_PROGRESS: 10, REFUNDED: 20, CLOSED: 30 }
const MONTHLY_QUOTA = 2000

const CHANNEL_NAMES: Record<string, string> = {
  wallet: '钱包余额',
  compute: '算力支付',
  plimbit: 'Plimbit',
  personal_qr: '扫码转账',
  mock: '模拟支付',
}

const yuan = (fen: number) => fen / 100

/**
 * Payment is checked first, so a proof no longer matters once the order is paid. A pending proof
 * shows the order as in manual check although its stored status is unchanged; code that needs the
 * visible status must ask for the answer and not read the order.
 */
function statuses({ orderStatus, payOrder }: StoredOrder) {
  if (payOrder.successTime) return { orderStatus, payStatus: PAY_STATUS.PAID }
  if (payOrder.proof?.auditStatus === REVIEW_STATUS.PENDING)
    return { orderStatus: STATUS.MANUAL_CHECK, payStatus: PAY_STATUS.PROOF_IN_REVIEW }
  return { orderStatus, payStatus: orderStatus === STATUS.CLOSED ? PAY_STATUS.CLOSED : PAY_STATUS.UNPAID }
}

function afterSaleStatus({ refundTime, ticket }: StoredOrder) {
  // A refund outranks the ticket: an order whose ticket was closed with a refund shows 20 and not
  // 30.
  if (refundTime) return AFTER_SALE.REFUNDED
  if (!ticket) return AFTER_SALE.NONE
  return ticket.updateTime ? AFTER_SALE.CLOSED : AFTER_SALE.IN_PROGRESS
}

function paymentFields(world: World, { payOrder, member }: StoredOrder): RechargeOrderPayment {
  const { payment, successTime, price } = payOrder
  // An unpaid order yields an empty object, so the spread in `orderAnswer` adds no payment fields.
  if (!payment || !successTime) return {}
  const { channelCode, channelPrice, computeDeductPrice, taken } = payment
  const channel = { payChannelCode: channelCode, payChannelCodeDesc: CHANNEL_NAMES[channelCode] ?? '支付宝' }
  if (channelCode === 'compute') {
    // The fee is not stored. It is what remains of the compute taken after subtracting the compute
    // that the price alone is worth.
    const total = Big(taken.compute ?? 0)
    return {
      ...channel,
      paymentUnit: '算力',
      paymentTotal: total.toNumber(),
      paymentFee: total.minus(computeFor(price)).toNumber(),
      monthlyQuotaLimit: MONTHLY_QUOTA,
      monthlyQuotaRemaining: yuan(remainingQuota(world, member)),
    }
  }
  const parts = { channelPaidAmount: yuan(channelPrice), computePaidAmount: yuan(computeDeductPrice) }
  // The two parts are shown only when compute covered some of the price; otherwise the channel
  // paid it all.
  return computeDeductPrice ? { ...channel, ...parts, comboPayment: true } : channel
}

export function orderAnswer(world: World, order: StoredOrder): RechargeOrder {
  // The default of 0 for `thirdTime` serves the sums below. The answer's own `thirdTime` is read
  // from the order, so it stays absent until the provider has reported.
  const { id, product, details, payOrder, orderStatus, createTime, thirdTime = 0, refundTime } = order
  // With 25 of 50 yuan credited and a price of 4750 fen, the share is 0.5 and the refund 2375 fen,
  // shown as 23.75. A fraction of a fen is dropped.
  const refundFen = refundShare(order).times(payOrder.price).round(0, Big.roundDown).toNumber()
  // A short order shows its refund before the money has moved. A fully credited one shows none
  // unless it was refunded.
  const hasRefund = refundTime || isShort(order)
  const payment = paymentFields(world, order)
  return {
    id,
    ...statuses(order),
    orderType: product.type,
    afterSaleStatus: afterSaleStatus(order),
    isAfterSale: orderStatus === STATUS.PARTLY_CREDITED ? 0 : 1,
    rechargeAccount: details.rechargeAccount,
    appRechargeUserOrderDetailRespVO: details,
    productName: product.name,
    costPrice: product.denomination,
    successPrice: order.successPrice,
    payOrderId: payOrder.id,
    paymentAmount: yuan(payOrder.price),
    discountAmount: yuan(product.denomination * 100 - payOrder.price),
    ...payment,
    refundPrice: hasRefund ? yuan(refundFen) : undefined,
    // In what was paid: compute comes back with its fee.
    refundAmount:
      hasRefund && payment.paymentTotal ? refundShare(order).times(payment.paymentTotal).toNumber() : undefined,
    thirdErrorMsg: orderStatus === STATUS.FAILED ? '运营商系统维护，本次充值未成功' : undefined,
    creditingTime: product.type === ORDER_TYPE.PHONE ? 24 : 72,
    cancelTime: orderStatus === STATUS.UNPAID ? Math.ceil((payOrder.expireTime - world.now()) / 1000) : 0,
    estimatedOrderCancellationTime:
      orderStatus === STATUS.CANCELLING ? dayjs(thirdTime + AUTO_REFUND_MS).format('M月D日HH:mm前') : undefined,
    estimatedRefundTime: isShort(order) ? thirdTime + AUTO_REFUND_MS : undefined,
    createTime,
    payTime: payOrder.successTime,
    thirdTime: order.thirdTime,
    updateTime: refundTime ?? order.thirdTime ?? createTime,
  }
}

/** As the list has it: no whole account, and no check code. */
export function maskedAnswer(world: World, order: StoredOrder): RechargeOrder {
  // Taking `identityLast` out here keeps it from the `details` that are sent on.
  const { identityLast, ...details } = order.details
  // 13800138000 becomes 138****8000. The account occurs twice in an answer, so both places are
  // overwritten after the spread.
  const rechargeAccount = `${details.rechargeAccount.slice(0, 3)}****${details.rechargeAccount.slice(-4)}`
  return {
    ...orderAnswer(world, order),
    rechargeAccount,
    appRechargeUserOrderDetailRespVO: { ...details, rechargeAccount },
  }
}
