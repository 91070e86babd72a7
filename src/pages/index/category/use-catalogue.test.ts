import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useAppStore } from '@/tamsel/stores/app'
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

test('a root that is chosen while the catalogue is read again stays chosen', async () => {
  const { result, cover, uncover } = inPage(useCatalogue)
  await backend.settled()
  cover()
  uncover()
  result.selectRootCategory(2)
  await backend.settled()
  expect(result.activeMenu.value).toBe(2)
})

test('a root that was handed over while the line was down opens once it is back', async () => {
  useAppStore().setParamsForTabbar({ id: '38' })
  await backend.fail('/product/category/list', { status: 0 })
  const { result, cover, uncover } = inPage(useCatalogue)
  await backend.settled()
  cover()
  uncover()
  await backend.settled()
  expect(result.root.value?.id).toBe(38)
})

test('who has chosen what the next answer lacks sees the first root', async () => {
  const { result, cover, uncover } = inPage(useCatalogue)
  await backend.settled()
  const [, root] = result.categoryList.value
  const [goods] = result.list.value
  cover()
  await backend.fail('/product/spu/page', { answer: { code: 0, data: { list: [goods], total: 1 } } })
  uncover()
  result.selectRootCategory(1)
  result.selectSubCategory(root?.children[0]?.id ?? 0)
  await backend.settled()
  expect(result.list.value).toHaveLength(1)
})
