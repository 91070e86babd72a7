import { expect, test, vi } from 'vitest'
import { takeTime } from '#sandbox/hands'
import { currentPage, definePages, navigateTo } from '@/kit/pages'
import { useAction } from './use-action'

test('an action ignores taps while it is open, opens again after a failure, and stays closed once final', async () => {
  const send = vi.fn<() => Promise<boolean>>().mockRejectedValueOnce('lost').mockResolvedValue(true)
  const { run, busy } = useAction(send, { isFinal: isPlaced => isPlaced })
  await Promise.allSettled([run(), run()])
  expect([send.mock.calls.length, busy.value]).toEqual([1, false])
  await run()
  await run()
  expect([send.mock.calls.length, busy.value]).toEqual([2, true])
})

test('a form that stays open takes no second tap right after a success, and one after anything else', async () => {
  const send = vi.fn<() => Promise<boolean>>().mockResolvedValueOnce(false).mockResolvedValue(true)
  const { run, busy } = useAction(send, { isDone: isSent => isSent })
  for (const calls of [1, 2, 2]) {
    await run()
    expect([send.mock.calls.length, busy.value]).toEqual([calls, false])
  }
  takeTime()
  await run()
  expect(send).toHaveBeenCalledTimes(3)
})

test('a button is busy until the page that its action opens is seen', async () => {
  const style = { title: '', backgroundColor: '' }
  definePages({ '/next': { style, load: () => new Promise(() => {}) } })
  const { run, busy } = useAction(async () => void navigateTo('/next'))
  const seen = run()
  await new Promise(resolve => setTimeout(resolve))
  expect([busy.value, currentPage()]).toEqual([true, undefined])
  await seen
  expect([busy.value, currentPage()?.path]).toEqual([false, '/next'])
})
