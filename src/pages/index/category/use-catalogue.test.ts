import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useCatalogue } from './use-catalogue'

const backend = useStandIn()

test('another root is not narrowed by the subcategory chosen before', async () => {
  const { categoryList, list, selectRootCategory, selectSubCategory } = inPage(useCatalogue).result
  await backend.settled()
  const all = list.value.length
  selectSubCategory(categoryList.value[0]?.children[0]?.id ?? 0)
  expect(list.value.length).toBeLessThan(all)

  selectRootCategory(1)
  expect(list.value.length).toBeGreaterThan(0)
})
