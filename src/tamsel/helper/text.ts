/** Any value as trimmed text; a missing one is the empty text. */
export const textOf = (value: unknown) => String(value ?? '').trim()

/** A text, trimmed; whatever is no text gives the empty one. */
export const onlyText = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

/** The first value that is neither missing nor blank. 0 and `false` count as given. */
export const firstPresent = <Values extends unknown[]>(...values: Values): Values[number] | undefined =>
  values.find(value => textOf(value) !== '')

/** The same as trimmed text; the empty one when none is given. */
export const firstPresentText = (...values: unknown[]) => textOf(firstPresent(...values))

export const clipText = (value: unknown, limit: number) => textOf(value).slice(0, limit)

/** "138 0013 8000" → "13800138000" */
export const digitsOf = (value: unknown) => textOf(value).replace(/\D/g, '')

/** Also drops the country code that a copied number may bring: "+86 138 0013 8000" → "13800138000" */
export const phoneDigitsOf = (value: unknown) => digitsOf(value).replace(/^(00)?86(?=1\d{8})/, '')

export const isValidMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** ("林知夏同学", 3, "*") → "林知夏*" */
export function truncate(text: string, length: number, filler = '...') {
  const characters = [...text]
  return characters.length > length ? characters.slice(0, length).join('') + filler : text
}

/** ("13800138000", 3, "*") → "*000" */
export function truncateTail(text: string, length: number, filler = '...') {
  const characters = [...text]
  return characters.length > length ? filler + characters.slice(characters.length - length).join('') : text
}
