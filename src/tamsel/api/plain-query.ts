/**
 * The query of the ledger lists: keys encoded, values as they stand, fields without a value left out.
 * `{ 'createTime[0]': '2026-07-01 00:00:00' }` → "…?createTime%5B0%5D=2026-07-01 00:00:00". Never for typed text.
 */
export function withPlainQuery(path: string, fields: Record<string, string | number | boolean | undefined>) {
  const pairs = Object.entries(fields)
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => `${encodeURIComponent(key)}=${value}`)
  return `${path}?${pairs.join('&')}`
}
