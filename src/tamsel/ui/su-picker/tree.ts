export interface Choice<Child> {
  name: string
  children?: readonly Child[]
}

/** What each wheel offers: the top of the tree, then the children of what is chosen to its left. */
export function columnsOf<Node extends Choice<Node>>(tree: readonly Node[], indexes: readonly number[]) {
  let column = tree
  return indexes.map(index => {
    const offered = column
    column = offered[index]?.children ?? []
    return offered
  })
}

/** The chosen node of each wheel; `undefined` where a branch ends early. */
export const nodesAt = <Node extends Choice<Node>>(tree: readonly Node[], indexes: readonly number[]) =>
  columnsOf(tree, indexes).map((column, wheel): Node | undefined => column[indexes[wheel] ?? 0])
