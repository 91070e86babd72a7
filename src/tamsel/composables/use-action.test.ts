import { expect, test, vi } from 'vitest'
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
