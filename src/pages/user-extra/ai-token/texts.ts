import { type AiTokenRecord, TokenFlow } from '@/biz/api/chat/token'
import { formatDecimal } from '@/tamsel/api/energy/helpers'
import { formatDateText } from '@/tamsel/helper/date'
import { decimalOf } from '@/tamsel/helper/number'
import { textOf, truncate } from '@/tamsel/helper/text'

const CONTENT_LENGTH = 34

/** Rounded to two decimals, without trailing zeros: 10000.456 → "10000.46", 2.1 → "2.1". What is no number reads "0". */
export const tokenAmountText = (value: unknown) => decimalOf(value)?.round(2).toFixed() ?? '0'

/** 10000.456 → "10,000.46" */
export const groupedTokenAmountText = (value: unknown) => formatDecimal(tokenAmountText(value))

export function recordTexts(record: AiTokenRecord) {
  const { inorOut, bizTitle, remark, bizContent, bizId, bizDetail, bizAmount } = record
  const isIncome = Number(inorOut) === TokenFlow.credited
  const sign = isIncome ? '+' : '-'
  const content = truncate(textOf(bizContent).replace(/\s+/g, ' '), CONTENT_LENGTH)
  return {
    isIncome,
    sign,
    title: bizTitle || remark || (isIncome ? 'Token 入账' : 'Token 消耗'),
    amount: sign + groupedTokenAmountText(record.amount),
    content: content || (!isIncome && bizId ? `关联消息 #${bizId}` : ''),
    detail: bizDetail || (!isIncome && Number(bizAmount) ? `模型 Token ${groupedTokenAmountText(bizAmount)}` : ''),
    time: formatDateText(record.createTime) || '-',
    balance: `余额 ${groupedTokenAmountText(record.newBalance)}`,
  }
}
