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

test('back from a goods item, the category is the one that was chosen', async () => {
  const { result, cover, uncover } = inPage(useCatalogue)
  await backend.settled()
  result.selectRootCategory(1)
  result.selectSubCategory(result.root.value?.children[0]?.id ?? 0)
  const { name } = result.root.value ?? {}
  const shown = result.list.value.length
  cover()
  uncover()
  await backend.settled()
  expect([result.root.value?.name, result.list.value.length]).toEqual([name, shown])
})
