/*
 * Follows an order of three lines through publishing, once with a refusal and once with a lost
 * answer. Each test receives the order first and fills in the drafts. Opening the page anew shows
 * what the backend has kept, apart from what the first page holds in memory.
 */
import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { receiveOrder } from '@/tamsel/api/trade/order'
import { useComments } from './use-comments'

const backend = useStandIn()

const PATH = '/trade/order/item-comment/create'

async function opened() {
  const { result } = inPage(() => useComments('20008'))
  await backend.settled()
  return result
}

async function commentOnThreeLines() {
  await backend.signIn()
  await granted(receiveOrder(20008))
  const result = await opened()
  // The drafts are changed in place, as `publish` sends these same objects.
  for (const [index, { draft }] of (result.lines.data ?? []).entries()) draft.content = `第${index + 1}件`
  return result
}

test('a refused comment keeps its text, stops no other, and is the only one sent again', async () => {
  const { lines, publish } = await commentOnThreeLines()
  await backend.fail(PATH, { answer: { code: 400, msg: '内容含有敏感词', data: null } })

  expect(await publish()).toBe(false)
  expect(lines.data).toMatchObject([{ draft: { content: '第1件' } }])
  expect((await opened()).lines.data).toHaveLength(1)

  expect(await publish()).toBe(true)
  // With no line left to comment on, the load finds nothing and is "missing", not an empty list.
  expect((await opened()).lines.status).toBe('missing')
  expect(await backend.calls(PATH)).toMatchObject(
    [1, 2, 3, 1].map(line => ({ body: { content: `第${line}件`, descriptionScores: 5, benefitScores: 5 } })),
  )
})

test('a comment whose answer was lost counts as taken', async () => {
  const { publish } = await commentOnThreeLines()
  await backend.fail(PATH, { drop: true })
  expect(await publish()).toBe(true)
  // Three calls for three lines: the order already showed the first comment, so it was not sent
  // twice.
  expect(await backend.calls(PATH)).toHaveLength(3)
})
