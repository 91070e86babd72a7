/** The tab that a query names by its index; the first for anything else. */
export const indexIn = (tabs: readonly unknown[], named: string | undefined) =>
  Number(named) in tabs ? Number(named) : 0
