import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { useClock } from './use-clock'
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

test('clock and countdown go by the server, rest while hidden, and catch up at once', () => {
  vi.useFakeTimers({ now: 0 })
  const isShown = ref(true)
  const offsetMs = ref(0)
  const options = { offsetMs, when: () => isShown.value }
  const onEnd = vi.fn()
  const [now, countdown] = [useClock(options), useCountdown(400_000, onEnd, options)]
  const read = () => [now.value, countdown.remaining.value.totalSeconds]

  offsetMs.value = 300_000
  vi.advanceTimersByTime(2000)
  expect(read()).toEqual([302_000, 98])

  isShown.value = false
  vi.advanceTimersByTime(60_000)
  expect([...read(), vi.getTimerCount()]).toEqual([302_000, 98, 0])

  isShown.value = true
  expect(read()).toEqual([362_000, 38])
  vi.advanceTimersByTime(38_000)
  expect(onEnd).toHaveBeenCalledOnce()
})
