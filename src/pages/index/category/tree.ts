import type { Id } from '@/tamsel/request'

export interface Category {
  id: number
  /** 0 for a root. */
  parentId: number
  name: string
  children: Category[]
}

interface CategoryRecord {
  id: Id
  parentId?: Id | null
  name: string
}

/** The first record of each id counts. */
function indexById(records: readonly CategoryRecord[]) {
  const index = new Map<number, Category>()
  for (const record of records) {
    const id = Number(record.id)
    if (id && !index.has(id)) index.set(id, { ...record, id, parentId: Number(record.parentId) || 0, children: [] })
  }
  return index
}

/** The roots of the categories that hold goods, themselves or further down. The backend's records win over fallbacks. */
export function buildCategoryTree(
  categories: readonly CategoryRecord[] = [],
  goods: readonly { categoryId?: Id }[] = [],
  fallbacks: readonly CategoryRecord[] = [],
) {
  const index = indexById([...categories, ...fallbacks])

  const used = new Set<Category>()
  for (const { categoryId } of goods) {
    let category = index.get(Number(categoryId))
    while (category && !used.has(category)) {
      used.add(category)
      category = index.get(category.parentId)
    }
  }

  const roots: Category[] = []
  for (const category of index.values()) {
    const siblings = index.get(category.parentId)?.children ?? roots
    if (used.has(category)) siblings.push(category)
  }
  return roots
}
