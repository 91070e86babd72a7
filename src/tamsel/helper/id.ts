import type { Id } from '@/tamsel/request/types'

/** 7 and "7" are the same id; a missing id is the same as none. */
export const sameId = (a: Id | null | undefined, b: Id | null | undefined) =>
  a !== null && a !== undefined && a !== '' && String(a) === String(b)

/** Random characters of a base: `randomText(8, 36)` → "k3f9a0zq". */
export function randomText(length: number, base = 36) {
  return Array.from(crypto.getRandomValues(new Uint32Array(length)), value => (value % base).toString(base)).join('')
}

export const UUID_V4_PATTERN = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i

/** Made by hand, because `crypto.randomUUID` is missing on plain http. */
export function newUuidV4() {
  const hex = (length: number) => randomText(length, 16)
  const variant = (8 + Number(randomText(1, 4))).toString(16)
  return `${hex(8)}-${hex(4)}-4${hex(3)}-${variant}${hex(3)}-${hex(12)}`
}
