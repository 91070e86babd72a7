import { expect, onTestFinished, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { cellsTo, framePosition, useFrames } from './sprite'

test.each([
  [0, '0% 0%'],
  [2, '100% 0%'],
  [3, '50% 50%'],
  [7, '100% 100%'],
  [8, '0% 0%'],
])('frame %i of a sheet that skips its fourth cell stands at %s', (frame, position) => {
  expect(framePosition({ picture: '', columns: 3, rows: 3, cells: cellsTo(8, [3]), frameMs: 1 }, frame)).toBe(position)
})

test('sprites share one timer, a resting one keeps its frame, and the last one takes the timer with it', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const rests = ref(false)
  const scope = effectScope()
  const frames = scope.run(() => [useFrames(() => 100), useFrames(() => (rests.value ? undefined : 100))]) ?? []
  expect(vi.getTimerCount()).toBe(1)

  vi.advanceTimersByTime(200)
  rests.value = true
  await nextTick()
  vi.advanceTimersByTime(300)
  expect(frames.map(frame => frame.value)).toEqual([5, 2])

  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
