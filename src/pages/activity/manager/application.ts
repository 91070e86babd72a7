import type { Decimal } from '@/tamsel/api/values'
import { textOf } from '@/tamsel/helper/text'

/** "12.50" → "12.5", "12.00" → "12", nothing → "0" */
export function benefitAmountText(amount: Decimal | undefined) {
  const text = textOf(amount) || '0'
  return text.includes('.') ? text.replace(/\.?0*$/, '') : text
}

/** "62 2202123" → "6222 0212 3" */
export const bankAccountText = (account: string | undefined) =>
  textOf(account)
    .replace(/\s/g, '')
    .replace(/.{4}(?=.)/g, '$& ')
