/** For values from outside: a plain record, not a list and not null. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The fields of a value from outside; none when it is no record. */
export const fieldsOf = (value: unknown) => (isRecord(value) ? value : {})
