import { expect, test } from 'vitest'
import { answerDialog } from '#sandbox/hands'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useWorks } from './use-works'

const backend = useStandIn()

async function openWorks() {
  await backend.signIn()
  const { result } = inPage(() => useWorks(() => true))
  await backend.settled()
  return result
}

test('every page is of the chosen state, type and words', async () => {
  const { list, narrow } = await openWorks()
  await narrow({ status: 'completed', type: 'image' })
  while (list.end === 'more') await list.loadMore()
  expect(list.items.length).toBeGreaterThan(10)
  expect(new Set(list.items.map(({ status, type }) => `${status} ${type}`))).toEqual(new Set(['completed image']))

  await narrow({ prompt: '没有这样的作品' })
  expect(list.status).toBe('missing')
})

test.each([
  ['its deletion', ['delete']],
  ['everything', ['delete', 'get', 'page']],
])('a work stays, and is not called deleted, when %s is refused', async (_, refused) => {
  const { list, confirmDeleteWork } = await openWorks()
  const [work] = list.items
  if (!work) throw new Error('There is no work')
  for (const operation of refused)
    await backend.fail(`/ai/order/${operation}`, { answer: { code: 1040002099, msg: '作品正在使用' } })
  const deletion = confirmDeleteWork(work)
  answerDialog('confirm')
  expect([await deletion, backend.toast(), list.items[0]?.id]).toEqual([false, '作品正在使用', work.id])
})

test('a work whose deletion got no answer is gone at once, and at the next try', async () => {
  const { list, confirmDeleteWork } = await openWorks()
  const [work] = list.items
  if (!work) throw new Error('There is no work')
  await backend.fail('/ai/order/delete', { drop: true })
  await backend.fail('/ai/order/get', { status: 0 })
  for (const outcome of [false, true]) {
    const deletion = confirmDeleteWork(work)
    answerDialog('confirm')
    expect(await deletion).toBe(outcome)
  }
  expect([backend.toast(), list.items.some(({ id }) => id === work.id)]).toEqual(['已删除', false])
})

test('a refusal does not read as having no works', async () => {
  await backend.fail('/ai/order/page', { answer: { code: 1040002099, msg: '作品正在整理' } })
  const { list } = await openWorks()
  expect([list.status, list.message]).toEqual(['failed', '作品正在整理'])
})
