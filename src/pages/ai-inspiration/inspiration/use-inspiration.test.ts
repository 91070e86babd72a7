import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useInspiration } from './use-inspiration'

const backend = useStandIn()

test('further pages are of the chosen type, and of the search that began the list', async () => {
  const { keyword, list, chooseType } = inPage(useInspiration).result
  await backend.settled()
  chooseType('image')
  await backend.settled()
  keyword.value = '还没有搜索的词'
  while (list.end === 'more') await list.loadMore()
  expect(list.items.length).toBeGreaterThan(12)
  expect(new Set(list.items.map(({ type }) => type))).toEqual(new Set(['image']))
})
