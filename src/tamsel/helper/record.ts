/** For values from outside: a plain record, not a list and not null. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The fields of a value from outside; none when it is no record. */
export const fieldsOf = (value: unknown) => (isRecord(value) ? value : {})

/** The same value from outside, with no null left in any of its lists: `{ a: [null, 1] }` → `{ a: [1] }` */
export function withoutNullRows(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) {
    for (let at = value.indexOf(null); at >= 0; at = value.indexOf(null, at)) value.splice(at, 1)
  }
  for (const field of Object.values(value)) withoutNullRows(field)
  return value
}
