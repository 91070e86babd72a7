import { yuanToFen } from '@/tamsel/helper/money'

/** What was typed, in whole fen; 0 for what is no amount. */
export const topUpFen = (typed: string) => yuanToFen(typed, { round: true }) ?? 0

/** Why no top-up can be made of it. */
export function topUpFault(typed: string) {
  const fen = yuanToFen(typed, { round: true })
  if (fen === undefined || Number(typed) === 0) return '请输入正确的充值金额'
  return fen < 1 && '充值金额最低为0.01元'
}
