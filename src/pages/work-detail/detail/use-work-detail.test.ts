import { expect, test } from 'vitest'
import { answerDialog } from '#sandbox/hands'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { quietly } from '@/tamsel/request'
import { useWorkDetail } from './use-work-detail'

const backend = useStandIn()
const READ = '/ai/order/get'
/**
 * Without an `id`, `fetchOrder` keeps the order it holds, or gives null on a first load.
 */
const NOTHING = { answer: { code: 0, data: {} } }

async function openWork() {
  await backend.signIn()
  const { result } = inPage(() => useWorkDetail('10001999', false))
  await backend.settled()
  return result
}

test('an answer that names no work is not shown as a finished one', async () => {
  await backend.fail(READ, NOTHING)
  expect((await openWork()).order.status).toBe('missing')
})

test.each([
  ['publishing', true],
  ['withdrawing', false],
])('whoever backs out of %s a work changes nothing', async (_, publishes) => {
  const { toggleInspirationPublish } = await openWork()
  const change = toggleInspirationPublish(publishes)
  // The action waits for the dialog, so awaiting `change` before this answer would hang.
  answerDialog('dismiss')
  await change
  expect(await backend.calls('/ai/order/inspiration/publish')).toEqual([])
})

test('a work whose publishing got no answer is read again, and called public', async () => {
  const { work, toggleInspirationPublish } = await openWork()
  // The update throws and the order is reloaded; its flag then equals `publishes`, so the success
  // toast shows instead of an error.
  await backend.fail('/ai/order/inspiration/publish', { drop: true })
  const change = toggleInspirationPublish(true)
  answerDialog('confirm')
  await change
  expect([backend.toast(), work.value.inspirationPublished]).toEqual(['已发布到灵感广场', true])
})

test('a refresh that nobody has asked for fails without a word', async () => {
  const { order } = await openWork()
  await backend.fail(READ, { status: 0 })
  // Under `quietly` the fetch skips its toast, and it returns the loaded order instead of
  // throwing, so the status stays ready.
  await quietly(order.reload)
  expect([backend.toast(), order.status]).toEqual([undefined, 'ready'])
})

test('an empty entry among the steps of a note is left out', async () => {
  const step = { id: 1, taskIndex: 1, stage: 'outline', status: 'completed' }
  const note = { id: 1, model: 'xhs-oneclick', status: 'completed', subTasks: [null, step] }
  await backend.fail(READ, { answer: { code: 0, data: note } })
  expect((await openWork()).work.value.subTasks).toEqual([step])
})

test('a refresh that brings nothing leaves the results on screen', async () => {
  const { order, work, refreshQr } = await openWork()
  await backend.fail(READ, NOTHING)
  await order.reload()
  await backend.fail('/ai/order/xhs/publish-qrcode/refresh', NOTHING)
  await refreshQr()
  // The toast comes from `refreshQr` alone, since the empty reload returns the old order without a
  // word.
  expect([backend.toast(), work.value.resultImages.length]).toEqual(['刷新失败', 1])
})
