/** `{ id: 7, tag: ['a', 'b'], none: null }` → "id=7&tag=a&tag=b" */
export function stringifyQuery(fields: object) {
  return Object.entries(fields)
    .flatMap(([key, value]) => [value].flat().map(item => [key, item]))
    .filter(([, item]) => item !== null && item !== undefined)
    .map(([key, item]) => `${encodeURIComponent(key)}=${encodeURIComponent(queryValue(item))}`)
    .join('&')
}

const queryValue = (item: unknown) => (typeof item === 'object' ? JSON.stringify(item) : String(item))

/** Appends the fields to an address, which may have a query already. */
export function withQuery(url: string, fields: object) {
  const query = stringifyQuery(fields)
  return query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url
}
