import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { answerOfSdk, unlessAbandoned } from './abandoned'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const after = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

test.each([
  [100, 'signed in'],
  [5000, 'free again'],
])('an SDK that answers %i ms after the return, before a slow call, leaves the user %s', async (answerMs, ending) => {
  const finish = vi.fn()
  async function signIn() {
    await answerOfSdk(after(answerMs))
    await after(9000)
    finish()
    return 'signed in'
  }
  const outcome = unlessAbandoned(signIn(), 'free again')
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.runAllTimersAsync()
  expect(await outcome).toBe(ending)
  expect(finish).toHaveBeenCalledOnce()
})

test('a glance back at the app on the way to the other one is no return', async () => {
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false)
  const outcome = unlessAbandoned(
    answerOfSdk(after(9000)).then(() => 'signed in'),
    'free again',
  )
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(1000)
  isHidden.mockReturnValue(true)
  await vi.runAllTimersAsync()
  expect(await outcome).toBe('signed in')
})
