import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { ENTRY_OPEN_WINDOW_MS, isRetryableEntryError, openNativeEntryWithRetry } from './open-entry'
import type { OpeningResult } from './webview'

const phone = useSimulatedPhone()
const OPEN = 'webview.openCommunicating'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function open(isWanted = () => true) {
  const start = Date.now()
  const attemptsAt: number[] = []
  const entry = { entryCode: 'MEMBER_DAY', sceneCode: 'MY_PAGE' }
  const onAttempt = () => attemptsAt.push(Date.now() - start)
  return { attemptsAt, result: openNativeEntryWithRetry(entry, async () => ({ ok: true }), isWanted, { onAttempt }) }
}

test.each([
  ['ENTRY_LOOKUP_TIMEOUT', [0, 500, 1500, 3000, 5000]],
  ['ENTRY_DISABLED', [0]],
])('a host that keeps answering %s is asked at %j ms', async (code, times) => {
  phone.script(OPEN, { answer: { ok: false, code } })
  const { result, attemptsAt } = open()
  await vi.runAllTimersAsync()
  expect([await result, attemptsAt]).toMatchObject([{ ok: false, code, attempts: times.length }, times])
})

test.each([
  ['the member leaves', (wish: { holds: boolean }) => Object.assign(wish, { holds: false })],
  ['the time window ends', () => vi.setSystemTime(Date.now() + ENTRY_OPEN_WINDOW_MS)],
])('when %s during a pause, it is cancelled within 100 ms', async (_when, interrupt) => {
  phone.script(OPEN, { answer: { ok: false, code: 'ENTRY_LOOKUP_FAILED' } })
  const wish = { holds: true }
  const { result } = open(() => wish.holds)
  await vi.advanceTimersByTimeAsync(600)
  interrupt(wish)
  await vi.advanceTimersByTimeAsync(100)
  expect([await result, phone.calls(OPEN).length]).toEqual([{ ok: false, code: 'CANCELLED' }, 2])
})

test.each<[Partial<OpeningResult>, boolean]>([
  [{ stage: 'SESSION', code: 'TIMEOUT', nativeCode: 'SESSION_TIMEOUT' }, true],
  [{ stage: 'CONFIG', code: 'CONFIG_SYNC_FAILED', nativeCode: 'NO_ACK' }, true],
  [{ stage: 'OPEN', code: 'TIMEOUT', nativeCode: 'OPEN_TIMEOUT' }, false],
  [{ stage: 'SESSION', code: 'SESSION_SYNC_FAILED', nativeCode: 'DENIED' }, false],
])('%j is tried again: %s', (result, isRetryable) =>
  expect(isRetryableEntryError({ ok: false, ...result })).toBe(isRetryable),
)
