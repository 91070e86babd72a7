// Timers, polls and moves all end with their page.
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useExit } from './use-exit'
import { usePoll } from './use-poll'
import { useTimer } from './use-timer'

const backend = useStandIn()

beforeEach(async () => {
  await backend.signIn()
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

test('a late answer cannot start a timer again once its page has gone', () => {
  const { result: timer, close } = inPage(useTimer)
  close()
  timer.after(1000, () => {})
  expect(vi.getTimerCount()).toBe(0)
})

test('a poll rests under a covering page, and ends with its own', async () => {
  const ask = vi.fn(async () => {})
  const { cover, uncover, close } = inPage(() => usePoll(ask, { everyMs: 1000 }))
  const askedWithin = async (ms: number) => {
    ask.mockClear()
    await vi.advanceTimersByTimeAsync(ms)
    return ask.mock.calls.length
  }
  expect(await askedWithin(3500)).toBe(3)
  cover()
  expect(await askedWithin(3500)).toBe(0)
  uncover()
  expect(await askedWithin(1500)).toBe(1)
  close()
  expect(await askedWithin(3500)).toBe(0)
})

test('a move waits for the user’s return and is made once; a delayed one is dropped when they have left', async () => {
  const [move, delayedMove] = [vi.fn(), vi.fn()]
  const { result: exit, cover, uncover } = inPage(useExit)
  exit.leaveAfter(800, delayedMove)
  cover()
  exit.leaveAfter(800, delayedMove)
  exit.leave(move)
  exit.leave(move)
  await vi.advanceTimersByTimeAsync(5000)
  expect(move).not.toHaveBeenCalled()

  uncover()
  await nextTick()
  expect([move.mock.calls.length, delayedMove.mock.calls.length]).toEqual([1, 0])
})
