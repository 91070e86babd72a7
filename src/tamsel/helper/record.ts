/** For values from outside: a plain record, not a list and not null. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The fields of a value from outside; none when it is no record. */
export const fieldsOf = (value: unknown) => (isRecord(value) ? value : {})

/** A value from outside with no null left in any of its lists: `{ a: [null, 1] }` → `{ a: [1] }` */
export function withoutNullRows(value: unknown): unknown {
  if (Array.isArray(value)) return value.filter(row => row !== null).map(withoutNullRows)
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, withoutNullRows(field)]))
}
