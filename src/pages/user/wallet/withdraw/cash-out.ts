import { WALLET_WITHDRAW, type WalletWithdrawRequest } from '@/tamsel/api/member/user'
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

/** The request for this form, or the words for the first thing that is wrong with it. */
export function cashOutRequest(
  { amount, name, accountNo, packageId }: CashOutForm,
  balance = 0,
): WalletWithdrawRequest | string {
  const price = yuanToFen(amount)
  if (price === undefined || price % 100 !== 0 || price < LEAST_FEN) return '提现金额必须是5元以上的整数'
  if (price > balance) return '可提现余额不足'
  if (!name || !accountNo) return '请完整填写支付宝提现信息'
  return { ...WALLET_WITHDRAW, price, packageId, userAccount: accountNo, userName: name }
}
