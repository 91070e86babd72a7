// How the shop reads and writes amounts, times, pictures and descriptions.
import { formatDateText, type TimeValue } from '@/tamsel/helper/date'
import { fenToYuan } from '@/tamsel/helper/money'
import { textOf } from '@/tamsel/helper/text'

const NO_DESCRIPTION = '暂无商品说明，请以商品页面及实际履约结果为准。'

export const toNumberOr = (value: unknown, fallback = 0) => (Number.isFinite(Number(value)) ? Number(value) : fallback)

/** 990 → "9.9", 900 → "9", 5 → "0.05" */
export const formatFenAmount = (fen: unknown) => fenToYuan(toNumberOr(fen)).replace(/\.00$|0$/, '')

/** What reads as no time is shown as it came. */
export const formatRightsTime = (value: TimeValue) => formatDateText(value) || textOf(value || '')

/** Providers send addresses with blanks and Chinese in them, and others that are encoded already. */
export function normalizeRightsImageUrl(value: unknown) {
  const url = textOf(value).replace(/^\/\//, 'https://')
  try {
    return encodeURI(url).replace(/%25([\da-f]{2})/gi, '%$1')
  } catch {
    return url
  }
}

/** "9.9元开通" and "2026.12.31前有效" begin with a figure of their own; "2.24小时到账" in second place is numbered. */
function withoutNumbering(sentence: string, place: number) {
  const isFigure = /^\d+\.\d/.test(sentence) && !sentence.startsWith(`${place}.`)
  return isFigure ? sentence : sentence.replace(/^\d+[、.]\s*/, '')
}

/** One sentence a line, numbered afresh. */
export function rightsDescriptionLines(description: unknown) {
  const text = textOf(textOf(description).replace(/<[^>]*>/g, ''))
  if (!text) return [NO_DESCRIPTION]
  const sentences = text
    .split(/[\r\n。]/)
    .map(textOf)
    .filter(Boolean)
  return sentences.map((sentence, at) => `${at + 1}、${withoutNumbering(sentence, at + 1)}`)
}
