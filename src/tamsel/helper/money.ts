/** 1990 → "19.90". Whole-number arithmetic only; what is no amount gives "0.00". */
export function fenToYuan(fen: number | string | null | undefined) {
  const amount = Math.round(Number(fen))
  if (!Number.isSafeInteger(amount)) return '0.00'
  const digits = String(Math.abs(amount)).padStart(3, '0')
  return `${amount < 0 ? '-' : ''}${digits.slice(0, -2)}.${digits.slice(-2)}`
}
