/**
 * Deals items into two columns, each into the shorter one; a tie goes left. The first item without a known height is
 * the last one dealt, as the next one's place depends on it.
 */
export function dealColumns<Item>(items: readonly Item[], heightOf: (item: Item) => number | undefined) {
  const [left, right]: [Item[], Item[]] = [[], []]
  let leftLead = 0
  for (const item of items) {
    const goesLeft = leftLead <= 0
    const column = goesLeft ? left : right
    column.push(item)
    const height = heightOf(item)
    if (height === undefined) break
    leftLead += goesLeft ? height : -height
  }
  return { left, right }
}
