import { type RightsCategory, searchCategory } from '@/tamsel/api/rights'
import { itemsOf } from '@/tamsel/helper/list'
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { unwrap } from '@/tamsel/request'
import { categoryPicture } from '../product'
import { normalizeRightsImageUrl } from '../values'

const resultOf = (category: RightsCategory) => ({
  id: category.id || category.categoryId,
  name: category.name || '权益分类',
  desc: category.subName || category.label || textOf(fieldsOf(category.instructions).instructions),
  icon: normalizeRightsImageUrl(categoryPicture(category)),
})

/** Nothing when no brand fits. */
export async function findRights(keyword: string) {
  const found = itemsOf<RightsCategory>(await unwrap(searchCategory({ keyword })))
  const results = found.map(resultOf).filter(result => result.id)
  return results.length > 0 ? results : undefined
}
