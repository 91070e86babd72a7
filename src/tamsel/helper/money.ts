import { textOf } from './text'

/** 1990 → "19.90". Whole-number arithmetic only; what is no amount gives "0.00". */
export function fenToYuan(fen: number | string | null | undefined) {
  const amount = Math.round(Number(fen))
  if (!Number.isSafeInteger(amount)) return '0.00'
  const digits = String(Math.abs(amount)).padStart(3, '0')
  return `${amount < 0 ? '-' : ''}${digits.slice(0, -2)}.${digits.slice(-2)}`
}

/**
 * What was typed in yuan, as whole fen: "16.1" → 1610, and so "16,1", for some iPhones have no point among their number
 * keys. Nothing for what is no amount, and for more than two decimals unless they are to be rounded.
 */
export function yuanToFen(typed: string | number | null | undefined, { round = false } = {}) {
  const text = textOf(typed).replace(/,(?=\d{1,2}$)/, '.')
  const [yuan = '', fraction = ''] = text.split('.')
  if (!/^(\d+\.?\d*|\.\d+)$/.test(text) || (fraction.length > 2 && !round)) return undefined
  const fen = Number(yuan + fraction.padEnd(2, '0').slice(0, 2)) + (Number(fraction[2]) >= 5 ? 1 : 0)
  return Number.isSafeInteger(fen) ? fen : undefined
}
