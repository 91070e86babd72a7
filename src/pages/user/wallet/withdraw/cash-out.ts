import { WALLET_WITHDRAW, type WalletWithdrawRequest } from '@/tamsel/api/member/user'
import { type Rules, satisfying } from '@/tamsel/composables/use-form'
import { yuanToFen } from '@/tamsel/helper/money'
import type { Id } from '@/tamsel/request'

const LEAST_FEN = 500

export interface CashOutForm {
  /** Whole yuan, as typed. */
  amount: string
  name: string
  accountNo: string
  /** The quick amount last tapped. Typing another amount does not take it back. */
  packageId: Id | null
}

const isWholeAmount = (typed: string) => {
  const fen = yuanToFen(typed)
  return fen !== undefined && fen % 100 === 0 && fen >= LEAST_FEN
}

const given = (text: string) => !text && '请完整填写支付宝提现信息'

export const cashOutRules = (balance: () => number | undefined): Rules<CashOutForm> => ({
  amount: [
    satisfying(isWholeAmount, '提现金额必须是5元以上的整数'),
    amount => Number(yuanToFen(amount)) > (balance() ?? 0) && '可提现余额不足',
  ],
  name: [given],
  accountNo: [given],
})

/** For a form that has passed its rules. */
export const cashOutRequest = ({ amount, name, accountNo, packageId }: CashOutForm): WalletWithdrawRequest => ({
  ...WALLET_WITHDRAW,
  price: Number(yuanToFen(amount)),
  packageId,
  userAccount: accountNo,
  userName: name,
})
