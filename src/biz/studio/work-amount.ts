/**
 * Reads loose values as finite numbers; null and '' give null, though `Number` makes them 0.
 */
export function toFiniteOrNull(value: unknown) {
  const number = value === null || value === '' ? Number.NaN : Number(value)
  return Number.isFinite(number) ? number : null
}

/** 12.5 → "12.50" */
export const formatWorkAmount = (value: unknown) => (toFiniteOrNull(value) ?? 0).toFixed(2)
