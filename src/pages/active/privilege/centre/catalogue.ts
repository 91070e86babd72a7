import { getCategoryList, type RightsCategory } from '@/tamsel/api/rights'
import { itemsOf } from '@/tamsel/helper/list'
import { answerOf, type Id, isSuccess, unwrap } from '@/tamsel/request'
import { categoryPicture, categoryText } from '../product'
import { normalizeRightsImageUrl } from '../values'

/** A section counts as reached this many px before its top is. */
const SPY_LEAD = 48

interface RightsRailCategory {
  key: string
  id: Id
  name: string
  picUrl: string
  raw: RightsCategory
  children: RightsRailCategory[]
}

const railCategories = (categories: unknown): RightsRailCategory[] =>
  itemsOf<RightsCategory>(categories).flatMap(raw => {
    const id = raw.id || raw.categoryId
    if (!id) return []
    const name = raw.name || '分类'
    return { key: String(id), id, name, picUrl: categoryPicture(raw), raw, children: railCategories(raw.children) }
  })

const normalizeRightsTile = ({ id, name, picUrl, raw }: RightsRailCategory) => ({
  categoryId: id,
  name,
  desc: categoryText(raw),
  icon: normalizeRightsImageUrl(picUrl),
})

export type RightsCategoryTile = ReturnType<typeof normalizeRightsTile>

async function sectionOf({ key, id, name, children }: RightsRailCategory) {
  if (children.length > 0) return { key, name, items: children.map(normalizeRightsTile) }
  const answer = await answerOf(getCategoryList({ parentId: id }))
  const items = railCategories(answer && answer.data).map(normalizeRightsTile)
  return { key, name, items, hasFailed: !isSuccess(answer) }
}

/** Every category is on the rail; only those with brands have a section. */
export async function loadRightsCategories() {
  const categories = railCategories(await unwrap(getCategoryList()))
  const asked = await Promise.all(categories.map(sectionOf))
  const sections = asked.filter(section => section.items.length > 0)
  if (sections.length === 0 && asked.some(section => section.hasFailed)) throw new Error('')
  return { categories, sections }
}

/** The last of the sections that the pane has scrolled to. */
export const sectionAt = <Section extends { top: number }>(sections: Section[], offset: number) =>
  sections.filter(({ top }) => top <= offset + SPY_LEAD).at(-1)
