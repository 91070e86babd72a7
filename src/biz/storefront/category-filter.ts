import type { Id } from '@/tamsel/request'

export interface CategoryNode {
  id: Id
  children?: readonly CategoryNode[] | null
}

const subtree = (node: CategoryNode): CategoryNode[] => [node, ...(node.children ?? []).flatMap(subtree)]

/** The goods of the category `categoryId` within `tree`, and of all below it; 0 stands for the whole tree. */
export function filterProductsByCategory<Item extends { categoryId?: Id }>(
  goods: readonly Item[] = [],
  tree?: CategoryNode | null,
  categoryId: Id = 0,
) {
  const wantedId = Number(categoryId)
  const category = tree && wantedId ? subtree(tree).find(({ id }) => Number(id) === wantedId) : tree
  if (!category) return []
  const ids = new Set(subtree(category).map(({ id }) => Number(id)))
  return goods.filter(item => ids.has(Number(item.categoryId)))
}
