import { expect, test } from 'vitest'
import { FALLBACK_CATEGORIES } from '@/biz/storefront/fallback-catalogue'
import { buildCategoryTree, type Category } from './tree'

const outline = (nodes: Category[]): string =>
  nodes.map(({ name, children }) => (children.length > 0 ? `${name}(${outline(children)})` : name)).join(' ')

const category = (name: string, id: number | string, parentId?: number | string) => ({ name, id, parentId })

// biome-ignore format: a table
test.each([
  ['fallbacks complete the tree', [], [85], '家用电器(生活清洁)'],
  ['the backend wins over a fallback', [category('家电', '30')], [85], '家电(生活清洁)'],
  ['what holds no goods is left out', [category('甲', 1), category('乙', 2, 1), category('丙', 3, 1), category('丁', 4)], [3], '甲(丙)'],
  ['the backend’s order holds, and an orphan is a root', [category('乙', 2, '1'), category('孤', 5, 99), category('甲', 1)], [19, 2, 5], '孤 甲(乙) 童装童鞋(精选童装)'],
  ['a circle of parents is left out', [category('甲', 1, 2), category('乙', 2, 1), category('丙', 3, 3)], [1, 3], ''],
  ['what has no id is left out', [category('零', 0), category('错', 'x')], [0, Number.NaN], ''],
])('%s', (_, categories, usedIds, expected) => {
  const goods = usedIds.map(categoryId => ({ categoryId }))
  expect(outline(buildCategoryTree(categories, goods, FALLBACK_CATEGORIES))).toBe(expected)
})
