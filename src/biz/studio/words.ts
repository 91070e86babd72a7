import { textOf } from '@/tamsel/helper/text'

/** Whether one of these lower-case words occurs anywhere in the text, in any letter case. */
export function holdsAny(text: unknown, words: readonly string[]) {
  const lowerCase = String(text ?? '').toLowerCase()
  return words.some(word => lowerCase.includes(word))
}

/** A blank keyword is held by every text. */
export const holdsKeyword = (text: string, keyword: string) => holdsAny(text, [keyword.trim().toLowerCase()])

/** Trimmed. The providers write 0 and `false` where they have nothing to say. */
export const firstText = (...values: unknown[]) => textOf(values.find(Boolean))
