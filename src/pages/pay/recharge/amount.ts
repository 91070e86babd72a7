import { yuanToFen } from '@/tamsel/helper/money'

/** What was typed, rounded to whole fen, or why it will not do. */
export function topUpAmount(typed: string): { fen: number } | { refusal: string } {
  const fen = yuanToFen(typed, { round: true })
  if (fen === undefined || Number(typed) === 0) return { refusal: '请输入正确的充值金额' }
  return fen < 1 ? { refusal: '充值金额最低为0.01元' } : { fen }
}
