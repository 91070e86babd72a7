// Withdrawals of commission and cash-outs of the wallet: in review → approved → paid, or the money goes back.
import type { WithdrawPackage } from '@/tamsel/api/member/user'
import type { BrokerageWithdrawDraft } from '@/tamsel/api/trade/brokerage'
import type { Id } from '@/tamsel/request'
import { amountOf, credit, freeze, release, spendFrozen } from '../assets/book'
import { createdInPeriod } from '../assets/period'
import { type Member, memberNamed } from '../core/accounts'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import { nextId, type World } from '../core/world'
import {
  accountOf,
  BIZ_TYPE,
  moveCommission,
  SOURCE,
  WITHDRAW_STATUS,
  type Withdrawal,
  withdrawalsOf,
} from './brokerage-account'
import { TRADE_CONFIG } from './config'

/**
 * A draft without a source is a withdrawal of commission.
 */
type Draft = BrokerageWithdrawDraft & { source?: number }

const { IN_REVIEW, APPROVED, PAID, REJECTED, FAILED } = WITHDRAW_STATUS
/**
 * Paid, rejected and failed have no entry and are thus final. This keeps money from being given
 * back or spent twice.
 */
const NEXT_STATES: Record<number, number[]> = { [IN_REVIEW]: [APPROVED, REJECTED], [APPROVED]: [PAID, FAILED] }
const STATUS_NAMES = {
  [IN_REVIEW]: '审核中',
  [APPROVED]: '审核通过',
  [PAID]: '提现成功',
  [REJECTED]: '审核不通过',
  [FAILED]: '提现失败',
}

const TYPE = { WALLET: 1, BANK: 2, WECHAT_QR: 3, ALIPAY_QR: 4, WECHAT_BALANCE: 5, ALIPAY_BALANCE: 6 }
/**
 * In fen, so 5.00 yuan.
 */
const LEAST_CASH_OUT = 500
const CASH_OUT_FEE_PERCENT = 1
const MERCHANT_ID = '1900008800'

const PACKAGES: WithdrawPackage[] = [
  { id: 1, amount: 10 },
  { id: 2, amount: 50 },
  { id: 3, amount: '100' },
  { id: 4, amount: 500, name: '大额500元' },
]

/**
 * Extra payee details by member id. For a member not listed, spreading the undefined result adds
 * no fields.
 */
const PAYEES = new Map<Id, object>([[10005, { name: '许多多', alipayAccount: 'duoduo@mail.example' }]])

/**
 * needs maps each draft field a method requires to the name shown when it is empty. A type without
 * an entry here is refused.
 */
const METHODS: Record<number, { name: string; needs: Partial<Record<keyof Draft, string>> }> = {
  [TYPE.WALLET]: { name: '钱包余额', needs: {} },
  [TYPE.BANK]: { name: '银行卡', needs: { userAccount: '提现账号', userName: '收款真名', bankName: '提现银行' } },
  [TYPE.WECHAT_QR]: { name: '微信收款码', needs: { qrCodeUrl: '收款码' } },
  [TYPE.ALIPAY_QR]: { name: '支付宝收款码', needs: { qrCodeUrl: '收款码' } },
  [TYPE.WECHAT_BALANCE]: {
    name: '微信零钱',
    needs: { userAccount: '微信账号', userName: '收款真名', transferChannelCode: '转账渠道' },
  },
  [TYPE.ALIPAY_BALANCE]: { name: '支付宝余额', needs: { userAccount: '提现账号', userName: '收款真名' } },
}

const yuanOf = (fen: number) => (fen / 100).toFixed(2)
const isCashOut = ({ source }: Withdrawal) => source === SOURCE.WALLET
/**
 * Freezing and spending a cash-out both use this entry, so both carry the same business type and
 * id.
 */
const cashOutOf = ({ id }: Withdrawal) => ({ bizType: 'WALLET_WITHDRAW', name: '余额提现', bizId: id })

/** Only WeChat change has a transfer for the member to confirm. It shares the withdrawal's id. */
const transferOf = ({ id, type, status }: Withdrawal) =>
  type === TYPE.WECHAT_BALANCE && status === APPROVED ? id : null

/**
 * Works out the fee and the transfer when a withdrawal is read; the stored record keeps the full
 * price. A cash-out of 1050 has a fee of 10 (10.5 rounded down) and transfers 1040. Commission
 * bears no fee, and a rejected or failed withdrawal transfers 0.
 */
function present(withdrawal: Withdrawal) {
  const { type, price, status } = withdrawal
  const fee = isCashOut(withdrawal) ? Math.floor((price * CASH_OUT_FEE_PERCENT) / 100) : 0
  const payTransferId = transferOf(withdrawal)
  return {
    ...withdrawal,
    typeName: METHODS[type]?.name,
    statusName: STATUS_NAMES[status],
    transferPrice: status === REJECTED || status === FAILED ? 0 : price - fee,
    payTransferId,
    ...(payTransferId && {
      transferChannelMchId: MERCHANT_ID,
      transferChannelPackageInfo: `transfer_no=${payTransferId}&amount=${yuanOf(price)}`,
    }),
  }
}

/**
 * Runs before an id is drawn or money is moved, so a refused draft leaves nothing to undo.
 */
function checkDraft(draft: Draft) {
  const method = METHODS[Number(draft.type)] ?? refuse(400, '提现方式不正确')
  // Also refuses a price sent as text, since Number.isInteger does not convert its argument. What
  // follows can rely on a whole number of fen.
  if (!Number.isInteger(draft.price)) refuse(400, '提现金额不正确')
  for (const [field, name] of Object.entries(method.needs)) {
    if (!draft[field as keyof Draft]) refuse(400, `${name}不能为空`)
  }
  const least = draft.source === SOURCE.WALLET ? LEAST_CASH_OUT : TRADE_CONFIG.brokerageWithdrawMinPrice
  if (draft.price < least) refuse(1011008002, `提现金额不能低于 ${yuanOf(least)} 元`)
}

/**
 * Takes the commission out of the account at once, unlike a cash-out, which is frozen until
 * decided. Both refusals come before the move. Bank and QR code withdrawals then stay in review.
 */
function takeCommission(world: World, member: Member, withdrawal: Withdrawal) {
  const { id: bizId, type, price } = withdrawal
  const account = accountOf(world, member)
  if (!account?.brokerageEnabled) refuse(1011008004, '您没有分销权限')
  if (price > account.brokeragePrice) refuse(1011008003, `您当前最多可提现 ${yuanOf(account.brokeragePrice)} 元`)
  moveCommission(world, account, { title: '佣金提现', price: -price, bizType: BIZ_TYPE.WITHDRAW, bizId })

  // Skips the review, so that the member has a transfer to confirm right away. It becomes paid
  // through the sync request.
  if (type === TYPE.WECHAT_BALANCE) withdrawal.status = APPROVED
  // Money for the wallet needs no transfer: the balance is credited and the withdrawal is final at
  // once.
  if (type === TYPE.WALLET) {
    credit(world, member, { balance: price }, { bizType: 'BROKERAGE_WITHDRAW', name: '佣金转余额', bizId })
    withdrawal.status = PAID
  }
}

/**
 * Undoes what creating the withdrawal did: a cash-out has its frozen balance released, while
 * commission is booked back with a positive amount under the same id.
 */
function giveBack(world: World, member: Member, withdrawal: Withdrawal) {
  const { id: bizId, price } = withdrawal
  const account = accountOf(world, member)
  if (isCashOut(withdrawal))
    release(world, member, { balance: price }, { bizType: 'WALLET_WITHDRAW_RETURN', name: '提现退回', bizId })
  else if (account)
    moveCommission(world, account, { title: '提现退回', price, bizType: BIZ_TYPE.WITHDRAW_RETURN, bizId })
}

function decide(world: World, member: Member, withdrawal: Withdrawal, status: number) {
  // From 0 a step to 10 passes, but one to 11 throws because approval was skipped. Checking first
  // means that a forbidden step changes neither the status nor the money.
  if (!NEXT_STATES[withdrawal.status]?.includes(status))
    throw new Error(`A withdrawal cannot go from ${withdrawal.status} to ${status}`)
  withdrawal.status = status
  if (status === REJECTED || status === FAILED) giveBack(world, member, withdrawal)
  // A paid cash-out uses up the frozen balance. Paid commission needs no entry here, having left
  // the account on creation.
  if (status === PAID && isCashOut(withdrawal))
    spendFrozen(world, member, { balance: withdrawal.price }, cashOutOf(withdrawal))
}

/**
 * Searches the calling member's withdrawals alone, so another member's id is answered as not
 * found.
 */
const findWithdrawal = ({ world, member, query }: Call) =>
  findById(withdrawalsOf(world, member), query.id) ?? refuse(1011008000, '提现记录不存在')

export default defineArea({
  operations: {
    'GET /member/user/withdraw-info': ({ world, member }) => ({
      balance: member.wallet.balance,
      frozenBalance: amountOf(world, member, 'balance', 'frozen').toNumber(),
      ...PAYEES.get(member.id),
    }),

    'GET /member/user/withdraw-package': () => PACKAGES,

    'POST /trade/brokerage-withdraw/create'({ world, member, body }: Call<Draft>) {
      checkDraft(body)
      const { source = SOURCE.COMMISSION, type, price } = body
      // takeCommission may change the status of this same object before it is stored.
      const withdrawal = {
        id: nextId(world),
        source,
        type: Number(type),
        price,
        status: IN_REVIEW,
        createTime: world.now(),
      }
      // The money is taken before the record is stored, so a refusal here leaves no withdrawal in
      // the list.
      if (isCashOut(withdrawal)) freeze(world, member, { balance: price }, cashOutOf(withdrawal))
      else takeCommission(world, member, withdrawal)
      // Keeps the newest first; decideWithdraw relies on this when it takes the first entry as the
      // latest.
      withdrawalsOf(world, member).unshift(withdrawal)
      return withdrawal.id
    },

    'GET /trade/brokerage-withdraw/page'({ world, member, query }) {
      // Without a source in the query, commission and cash-outs are listed together.
      const listed = withdrawalsOf(world, member).filter(
        ({ source }) => !query.source || source === Number(query.source),
      )
      return pageOf(createdInPeriod(listed, query).map(present), query)
    },

    'GET /trade/brokerage-withdraw/get': call => present(findWithdrawal(call)),

    'GET /pay/transfer/sync'(call) {
      const withdrawal = findWithdrawal(call)
      // transferOf gives an id just for an approved WeChat change withdrawal, so this acts once.
      // Repeated calls, or calls for other withdrawals, succeed and change nothing.
      if (transferOf(withdrawal)) decide(call.world, call.member, withdrawal, PAID)
      return true
    },
  },

  controls: {
    /** Moves a withdrawal (the member's latest when no `id` is given) from 0 to 10 or 20, or from 10 to 11 or 21. */
    decideWithdraw(world, { memberId, id, status }: { memberId?: Id; id?: Id; status: number }) {
      const member = memberNamed(world, memberId)
      const withdrawals = withdrawalsOf(world, member)
      const withdrawal = id ? findById(withdrawals, id) : withdrawals[0]
      // As a control, this throws instead of refusing, both for an unknown id and for a member
      // without withdrawals.
      if (!withdrawal) throw new Error(`Member ${member.id} has no such withdrawal`)
      decide(world, member, withdrawal, status)
      return present(withdrawal)
    },
  },
})
