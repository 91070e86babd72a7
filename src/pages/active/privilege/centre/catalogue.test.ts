import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { loadRightsCategories, sectionAt } from './catalogue'

const backend = useStandIn()
const LIST = '/rights/category/list'

test('brands are asked for only where none came, and an empty category stays on the rail', async () => {
  const { categories, sections } = await loadRightsCategories()
  expect([categories.length, sections.length, sections.flatMap(({ items }) => items).length]).toEqual([8, 7, 40])
  expect((await backend.calls(LIST)).flatMap(({ query }) => query.parentId ?? [])).toEqual(['43', '45', '47', '48'])
})

test('brands that could not be asked for are not an empty shop', async () => {
  await backend.fail(LIST, { answer: { code: 0, data: [{ id: 43, name: '阅读学习' }] } })
  await backend.fail(LIST, { status: 0, times: 2 })
  await expect(loadRightsCategories()).rejects.toThrow()
})

test.each([
  [351, 0],
  [352, 400],
])('at %i px the section at %i is reached', (offset, top) => {
  expect(sectionAt([{ top: 0 }, { top: 400 }, { top: 900 }], offset)).toEqual({ top })
})
