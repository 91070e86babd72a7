/*
 * Answers the member's requests to read and pay a pay order, and gives controls to open, pay and
 * refund one. A submit checks that the order can still be paid, lets `beginPayment` freeze the
 * member's share, and then either marks the order paid at once or hands over what the payer needs
 * outside. An outside payment is finished later by `payAsPayer`. The order's status, kept in the
 * ledger, decides which step may still happen.
 */
import type { PayChannelCode } from '@/tamsel/api/pay/channel'
import type { PayOrder, PaySubmitRequest, PaySubmitResult } from '@/tamsel/api/pay/order'
import type { Id } from '@/tamsel/request'
import { credit, debit } from '../assets/book'
import { memberNamed } from '../core/accounts'
import { type Call, defineArea, refuse } from '../core/area'
import { nextId, type World } from '../core/world'
import { offers } from './channel'
import { handOver } from './hand-over'
import {
  businessOf,
  closeWhenDue,
  markPaid,
  ORDER_TYPE,
  openPayOrder,
  ownPayOrder,
  PAY_STATUS,
  type Payment,
  type PayOrderTerms,
  payOrderNamed,
  payOrdersOf,
  REVIEW_STATUS,
  refund,
  refuseUnknownPayOrder,
  type StoredPayOrder,
} from './ledger'
import { beginPayment } from './payment'

const WEB_TERMINAL = '20'
/**
 * A submit with one of these ends with the order paid. `personal_qr` is neither here nor paid
 * outside: it waits for an approved proof.
 */
const SETTLED_AT_ONCE: PayChannelCode[] = ['wallet', 'plimbit', 'compute', 'mock']

/** Compute that pays alone is the channel itself, not a deduction from it. */
function paidFields({ channelCode, channelPrice, computeDeductPrice, taken }: Payment) {
  // For compute alone on a price of 5000 the stored `channelPrice` is 0 and the deduction 5000;
  // the answer reports 5000 as `channelPrice` and leaves the deduction out.
  const split = channelCode === 'compute' ? { channelPrice: computeDeductPrice } : { channelPrice, computeDeductPrice }
  return { channelCode, computeAmount: taken.compute, ...split }
}

function payOrderAnswer(world: World, payOrder: StoredPayOrder): PayOrder {
  const { app, status, expireTime, successTime, payment, proof } = payOrder
  // `cancelTime` is in seconds, rounded up, so the last part of a second still counts as 1. The
  // payment's fields appear once there is a `successTime`, which a refund keeps; a mere attempt
  // does not show.
  return {
    id: payOrder.id,
    no: payOrder.no,
    appId: app.appId,
    merchantOrderId: String(payOrder.merchantOrderId),
    channelOrderType: payOrder.orderType,
    subject: payOrder.subject,
    body: payOrder.body,
    price: payOrder.price,
    status,
    expireTime,
    cancelTime: status === PAY_STATUS.WAITING ? Math.ceil((expireTime - world.now()) / 1000) : 0,
    successTime,
    comboPayEnabled: app.comboPayEnabled,
    comboPayMaxRate: app.comboPayMaxRate,
    comboPayPlimbitPerYuan: app.comboPayPlimbitPerYuan,
    maxPlimbitDeductPrice: app.maxPlimbitDeductPrice,
    computeComboMaxRate: payOrder.computeComboMaxRate,
    computeComboMaxDeductPrice: payOrder.computeComboMaxDeductPrice,
    computeComboMinDeductPrice: payOrder.computeComboMinDeductPrice,
    ...(successTime && payment ? paidFields(payment) : {}),
    auditStatus: proof?.auditStatus,
    auditMode: proof?.auditMode,
    auditReason: proof?.auditReason,
    balanceRefunded: proof?.balanceRefunded,
    computeRefunded: proof?.computeRefunded,
  }
}

function readPayOrder(call: Call) {
  const { world, member, query } = call
  // Both ways search the member's own orders, so another member's order is refused just like an
  // unknown one.
  const payOrder = query.id ? ownPayOrder(call, query.id) : payOrdersOf(world, member).find(({ no }) => no === query.no)
  return payOrderAnswer(world, payOrder ?? refuseUnknownPayOrder())
}

const isPaidOutside = ({ channelCode }: Payment) =>
  channelCode !== 'personal_qr' && !SETTLED_AT_ONCE.includes(channelCode)

/**
 * Reads the status after any settling, so a wallet payment is answered as paid. The terminal
 * header matters to `handOver` for `wechat` alone.
 */
const submitAnswer = ({ request }: Call, payOrder: StoredPayOrder, payment: Payment): PaySubmitResult => ({
  status: payOrder.status,
  channelPrice: payment.channelPrice,
  ...(isPaidOutside(payment)
    ? handOver(payOrder, payment, request.headers.get('terminal') === WEB_TERMINAL)
    : { displayContent: '' }),
})

/**
 * The checks run before anything is taken, and nothing here awaits, so a second submit cannot slip
 * in between the status check and `markPaid`.
 */
function submit(call: Call<PaySubmitRequest>) {
  const { world, body } = call
  const payOrder = ownPayOrder(call, body.id)
  if (payOrder.status === PAY_STATUS.PAID) refuse(1007002002, '订单已支付，请刷新页面')
  if (payOrder.status !== PAY_STATUS.WAITING) refuse(1007002003, '支付订单已关闭')
  // Beans skip this check because `beanDeduction` looks at the app's `comboPayEnabled` instead.
  if (body.channelCode !== 'plimbit' && !offers(payOrder.app, body.channelCode))
    refuse(1007001000, '该支付方式暂未开通')

  // While a proof is under review its payment must stay as it is. Asking for `personal_qr` again
  // returns that same payment and freezes nothing new.
  if (payOrder.payment && payOrder.proof?.auditStatus === REVIEW_STATUS.PENDING) {
    if (body.channelCode !== 'personal_qr') refuse(1007002004, '付款凭证审核中，请勿重复支付')
    return submitAnswer(call, payOrder, payOrder.payment)
  }

  const payment = beginPayment(world, payOrder, body)
  // Must follow `beginPayment`, since `markPaid` spends what that call has frozen.
  if (SETTLED_AT_ONCE.includes(payment.channelCode)) markPaid(payOrder, world.now())
  return submitAnswer(call, payOrder, payment)
}

const awaitsPayer = ({ status, payment }: StoredPayOrder) =>
  status === PAY_STATUS.WAITING && payment !== undefined && isPaidOutside(payment)

/**
 * Does nothing for an order that is closed, already paid or not submitted to an outside channel,
 * so a caller need not check first.
 */
export function payAsPayer(world: World, payOrder: StoredPayOrder) {
  if (awaitsPayer(payOrder)) markPaid(payOrder, world.now())
}

export default defineArea({
  operations: {
    'GET /pay/order/get': readPayOrder,
    'GET /mpay/order/get': readPayOrder,
    'POST /pay/order/submit': submit,
    'POST /pay/order/client-pay-log': () => true,
  },

  controls: {
    /** A pay order without a business order behind it; that of a wallet top-up fills the wallet. */
    createPayOrder(world, { memberId, ...terms }: Partial<PayOrderTerms> & { memberId?: Id }) {
      const member = memberNamed(world, memberId)
      const { orderType = ORDER_TYPE.MALL, price = 5000 } = terms
      const topUp = orderType === ORDER_TYPE.WALLET_RECHARGE ? price : 0
      // `terms` may replace the subject and the merchant's id, but comes before the type and price
      // so that their defaults hold.
      const payOrder: StoredPayOrder = openPayOrder(world, {
        subject: '示例订单',
        merchantOrderId: nextId(world),
        ...terms,
        member,
        orderType,
        price,
        // Runs after `openPayOrder` has returned, so `payOrder` is set by then. For other order
        // types `topUp` is 0 and the balance stays the same.
        onPaid: () => credit(world, member, { balance: topUp }, businessOf(payOrder, 'WALLET_RECHARGE')),
        onRefunded: () => debit(world, member, { balance: topUp }, businessOf(payOrder, 'WALLET_RECHARGE_REFUND')),
      })
      closeWhenDue(world, payOrder)
      return payOrderAnswer(world, payOrder)
    },

    /** The payer completes an outside payment: the one named by id or `out_trade_no`, else the newest that is open. */
    payerPays(world, { payOrderId }: { payOrderId?: Id }) {
      // The condition applies when no order is named; a named one may be in any state, and
      // `payAsPayer` checks it again.
      const payOrder = payOrderNamed(world, payOrderId, awaitsPayer)
      payAsPayer(world, payOrder)
      return payOrderAnswer(world, payOrder)
    },

    refundPayOrder(world, { payOrderId }: { payOrderId?: Id }) {
      // A named order that is not paid comes back unchanged, because `refund` moves on from the
      // paid state alone.
      const payOrder = payOrderNamed(world, payOrderId, ({ status }) => status === PAY_STATUS.PAID)
      refund(payOrder)
      return payOrderAnswer(world, payOrder)
    },
  },
})
