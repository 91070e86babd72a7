import { afterEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useClock } from './use-clock'
import { useCountdown } from './use-countdown'

afterEach(() => vi.useRealTimers())

test('a countdown follows the clock, ends once, and stops with its page', () => {
  vi.useFakeTimers()
  const deadline = ref<number>()
  const onEnd = vi.fn()
  const { result: countdown, close } = inPage(() => useCountdown(deadline, onEnd))
  expect(countdown.isOver.value).toBe(false)

  deadline.value = Date.now() + 3_661_500
  expect(countdown.remaining.value).toMatchObject({ hours: 1, minutes: 1, seconds: 2 })
  vi.setSystemTime(Date.now() + 3_660_000)
  vi.advanceTimersByTime(5000)
  expect([countdown.isOver.value, onEnd.mock.calls.length]).toEqual([true, 1])

  deadline.value = Date.now() + 9000
  close()
  expect(vi.getTimerCount()).toBe(0)
})

test('the clock goes by the server, and both rest under another page and catch up at once', () => {
  vi.useFakeTimers({ now: 0 })
  const offsetMs = ref(0)
  const { result, cover, uncover } = inPage(() => [useClock(offsetMs), useCountdown(100_000).remaining] as const)
  const read = () => [result[0].value, result[1].value.totalSeconds]

  offsetMs.value = 300_000
  vi.advanceTimersByTime(2000)
  expect(read()).toEqual([302_000, 98])
  cover()
  vi.advanceTimersByTime(60_000)
  expect(read()).toEqual([302_000, 98])
  uncover()
  expect(read()).toEqual([362_000, 38])
})

test.each([
  ['under another page, on the second', 40_000, 1],
  ['while the phone sleeps, as the page returns', 0, 0],
])('an end that comes %s is told once', (_moment, awakeMs, toldMeanwhile) => {
  vi.useFakeTimers({ now: 0 })
  const onEnd = vi.fn()
  const { result, cover, uncover } = inPage(() => useCountdown(40_000, onEnd))
  cover()
  vi.advanceTimersByTime(awakeMs)
  expect(onEnd).toHaveBeenCalledTimes(toldMeanwhile)
  vi.setSystemTime(60_000)
  uncover()
  vi.advanceTimersByTime(5000)
  expect([result.isOver.value, onEnd.mock.calls.length]).toEqual([true, 1])
})
