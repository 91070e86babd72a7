import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { useCountdown } from './use-countdown'

afterEach(() => vi.useRealTimers())

test('a countdown follows the clock, ends once, and stops with its owner', () => {
  vi.useFakeTimers()
  const scope = effectScope()
  const deadline = ref<number>()
  const onEnd = vi.fn()
  const countdown = scope.run(() => useCountdown(deadline, onEnd))
  expect(countdown?.isOver.value).toBe(false)

  deadline.value = Date.now() + 3_661_500
  expect(countdown?.remaining.value).toMatchObject({ hours: 1, minutes: 1, seconds: 2 })
  vi.setSystemTime(Date.now() + 3_660_000)
  vi.advanceTimersByTime(5000)
  expect([countdown?.isOver.value, onEnd.mock.calls.length]).toEqual([true, 1])

  deadline.value = Date.now() + 9000
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
