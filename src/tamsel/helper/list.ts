import type { Id } from '@/tamsel/request/types'

/** (2, 5) → [2, 3, 4, 5] */
export const range = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, at) => first + at)

/** Each entry once, at its first place. */
export const unique = <Item>(items: Iterable<Item>) => [...new Set(items)]

/** The entries of a value from outside; none when it is no list. */
export const itemsOf = <Item = unknown>(value: unknown): Item[] => (Array.isArray(value) ? value : [])

/** The shapes in which backends answer rows. */
export type Rows<Item> = Item[] | { list?: Item[] | null; records?: Item[] | null; total?: number | string | null }

export const rowsOf = <Item>(answer: Rows<Item> | null | undefined) =>
  Array.isArray(answer) ? answer : itemsOf<Item>([answer?.list, answer?.records].find(Array.isArray))

export const idsOf = (answer: Rows<{ id: Id }> | null | undefined) => rowsOf(answer).map(({ id }) => id)
