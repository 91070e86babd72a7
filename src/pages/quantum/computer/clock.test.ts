/*
 * Runs the clock helpers, and the boost dialog built on them, at chosen values of `now`. Times are
 * small millisecond numbers, so the expected figures can be worked out by hand from the shared
 * task and batches.
 */
import { expect, test } from 'vitest'
import type { QuantumSnapshot, QuantumTask } from '@/tamsel/api/energy/quantum'
import { activeTemporary, nearestBoostExpiry, quantumTaskProgress, usableBoostMs } from './clock'
import { quantumDialogOf } from './dialogs'

/**
 * At 4000 the task has 6000 left, so 2000 of its 8000 are done: 25 percent. At 0 more is left than
 * the base duration, and progress stays at 0 instead of going negative.
 */
const TASK: QuantumTask = {
  id: 7,
  dueAt: 10_000,
  baseDurationMs: 8000,
  status: 'RUNNING',
  batteryAmount: 10,
  outputCompute: 1,
}
/**
 * At 3000 the first batch has just expired and the second is spent, which leaves 1000 + 4000 =
 * 5000. The next expiry is therefore 9000, not the 5000 of the spent batch.
 */
const BATCHES = [
  { expiresAt: 3000, remainingMs: 900 },
  { expiresAt: 5000, remainingMs: 0 },
  { expiresAt: 20_000, remainingMs: 1000 },
  { expiresAt: 9000, remainingMs: 4000 },
]

test.each([
  [0, TASK, { remaining: 10_000, progress: 0, settling: false }],
  [4000, TASK, { remaining: 6000, progress: 25, settling: false }],
  [10_000, TASK, { remaining: 0, progress: 100, settling: true }],
  [11_000, { ...TASK, status: 'COMPLETED', baseDurationMs: 0 }, { remaining: 0, progress: 0, settling: false }],
])('a task at %i ms', (now, task, state) => {
  expect(quantumTaskProgress(task, now)).toEqual(state)
})

test('expired and spent batches count neither as time nor as the next expiry', () => {
  expect([usableBoostMs(BATCHES, 3000), nearestBoostExpiry(BATCHES, 3000)]).toEqual([5000, 9000])
  expect([usableBoostMs(null, 3000), nearestBoostExpiry(BATCHES, 20_000)]).toEqual([0, 0])
})

test.each([
  ['all that is usable', 3000, BATCHES, { taskId: 7, requestedMs: 5000 }],
  ['no more than the task has left', 8000, BATCHES, { taskId: 7, requestedMs: 2000 }],
  ['nothing of a settling task', 10_000, BATCHES, undefined],
  ['nothing without boost time', 3000, [], undefined],
])('a boost asks for %s', (_, now, boostBatches, body) => {
  expect(quantumDialogOf('boost', { currentTask: TASK, boostBatches } as QuantumSnapshot, now)?.data).toEqual(body)
})

test('a temporary state ends by the clock, whatever the snapshot says', () => {
  // There is no `effectiveSource` and the two codes differ, so neither way of being in effect
  // applies.
  const snapshot = {
    temporaryState: { code: 'V8' },
    effectiveState: { code: 'L9' },
    temporaryExpiresAt: 5000,
  } as QuantumSnapshot
  expect(activeTemporary(snapshot, 4000)).toMatchObject({ remaining: 1000, isInEffect: false })
  expect(activeTemporary(snapshot, 5000)).toBeUndefined()
})
