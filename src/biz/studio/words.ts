/** Whether one of these lower-case words occurs anywhere in the text, in any letter case. */
export function holdsAny(text: unknown, words: readonly string[]) {
  const lowerCase = String(text ?? '').toLowerCase()
  return words.some(word => lowerCase.includes(word))
}
