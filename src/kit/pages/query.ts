export type Query = Record<string, string>

/** Decodes once and never throws: a text that does not decode stays as it is. Also for pages that decode again. */
export function safeDecodeURIComponent(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** "/a?b=1" → ["/a", "b=1"] */
export function splitAddress(url: string): [path: string, queryText: string] {
  const mark = url.indexOf('?')
  return mark < 0 ? [url, ''] : [url.slice(0, mark), url.slice(mark + 1)]
}

/** Keys and values are decoded exactly once; a raw "+" stays a "+". */
export function parseQuery(queryText: string): Query {
  const pairs = queryText.split('&').filter(Boolean)
  return Object.fromEntries(
    pairs.map(pair => {
      const [key = '', ...value] = pair.split('=')
      return [safeDecodeURIComponent(key), safeDecodeURIComponent(value.join('='))]
    }),
  )
}
