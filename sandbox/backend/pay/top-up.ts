/*
 * Sells wallet top-ups and lists them. A top-up starts from a recharge package or a free amount
 * and becomes a pay order, whose payment credits the wallet and whose refund debits the same sum.
 * The pay order is kept beside its bonus, so each listing derives the record anew and shows the
 * current payment state.
 */
import type { WalletRecharge } from '@/tamsel/api/pay/wallet'
import type { Id } from '@/tamsel/request'
import paymentSeeds from '../../data/payment-channels.json' with { type: 'json' }
import topUpSeeds from '../../data/top-ups.json' with { type: 'json' }
import { credit, debit } from '../assets/book'
import { memberState } from '../core/accounts'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import { seeded } from '../core/seed'
import { nextId } from '../core/world'
import { channelName } from './channel'
import { businessOf, closeWhenDue, ORDER_TYPE, openPayOrder, PAY_STATUS, type StoredPayOrder } from './ledger'

const MOST_FEN = 5_000_000
const REFUND_STATUS = { NONE: 0, REFUNDED: 10 }

/** The newest first. */
const topUpsOf = memberState<{ payOrder: StoredPayOrder; bonusPrice: number }[]>(() => [])

/**
 * `id` is the merchant order id, while the pay order's own id goes into `payOrderId`. Paid and
 * refunded are told apart by separate fields: `successTime` for the one, `status` for the other.
 */
function recordOf({ payOrder, bonusPrice }: ReturnType<typeof topUpsOf>[number]): WalletRecharge {
  const { id, no, merchantOrderId, price, status, payment, successTime, proof } = payOrder
  return {
    id: merchantOrderId,
    payOrderId: id,
    payPrice: price,
    bonusPrice,
    payStatus: successTime !== undefined,
    refundStatus: status === PAY_STATUS.REFUNDED ? REFUND_STATUS.REFUNDED : REFUND_STATUS.NONE,
    payChannelName: payment && channelName(payment.channelCode),
    payOrderChannelOrderNo: no,
    payTime: successTime,
    rechargeAuditStatus: proof?.auditStatus,
  }
}

const packageOf = (id: Id) => findById(paymentSeeds.rechargePackages, id) ?? refuse(1007008011, '充值套餐不存在')

function create({ world, member, body }: Call<{ packageId?: Id; payPrice: number }>) {
  // A free amount gets `bonusPrice: 0` after the spread, so a bonus sent in the body has no
  // effect.
  const { payPrice, bonusPrice } = body.packageId ? packageOf(body.packageId) : { ...body, bonusPrice: 0 }
  if (!Number.isInteger(payPrice) || payPrice < 1 || payPrice > MOST_FEN) refuse(400, '单笔充值金额为0.01至50000元')

  // The bonus is credited but not charged: paying 10000 fen with a bonus of 1000 credits 11000,
  // and a refund takes 11000 back.
  const amounts = { balance: payPrice + bonusPrice }
  const payOrder: StoredPayOrder = openPayOrder(world, {
    member,
    orderType: ORDER_TYPE.WALLET_RECHARGE,
    merchantOrderId: nextId(world),
    subject: '钱包余额充值',
    price: payPrice,
    // Both callbacks read `payOrder`, which is assigned only once `openPayOrder` returns, so they
    // must not run during that call.
    onPaid: () => credit(world, member, amounts, businessOf(payOrder, 'WALLET_RECHARGE')),
    onRefunded: () => debit(world, member, amounts, businessOf(payOrder, 'WALLET_RECHARGE_REFUND')),
  })
  closeWhenDue(world, payOrder)
  topUpsOf(world, member).unshift({ payOrder, bonusPrice })
  return recordOf({ payOrder, bonusPrice })
}

export default defineArea({
  operations: {
    'GET /pay/wallet/recharge-package/list': () => paymentSeeds.rechargePackages,

    'POST /pay/wallet/recharge/create': create,

    'GET /pay/wallet/recharge/page'({ world, member, query }) {
      const past = seeded<(WalletRecharge & { memberId: number })[]>(world, topUpSeeds)
      // New top-ups come before the seeded ones, which are narrowed to this member.
      const records = topUpsOf(world, member).map(recordOf)
      return pageOf([...records, ...past.filter(({ memberId }) => memberId === member.id)], query)
    },
  },
})
