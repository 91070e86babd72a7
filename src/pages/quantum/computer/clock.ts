// What follows from a snapshot as time passes. `now` is always the server's.

import { filledPercent } from '@/biz/energy/figures'
import type { QuantumBoostBatch, QuantumSnapshot, QuantumTask } from '@/tamsel/api/energy/quantum'
import { quantumTimeValue } from './format'

/** `progress` is in percent. A task is `settling` from its end until the backend has credited it. */
export function quantumTaskProgress(task: QuantumTask | null | undefined, now: number) {
  if (!task) return { remaining: 0, progress: 0, settling: false }
  const remaining = Math.max(0, quantumTimeValue(task.dueAt) - now)
  return {
    remaining,
    progress: filledPercent(task.baseDurationMs - remaining, task.baseDurationMs),
    settling: remaining === 0 && task.status !== 'COMPLETED',
  }
}

type Batches = QuantumBoostBatch[] | null | undefined

const usableBatches = (batches: Batches, now: number) =>
  (batches ?? []).filter(({ remainingMs, expiresAt }) => remainingMs > 0 && quantumTimeValue(expiresAt) > now)

export const usableBoostMs = (batches: Batches, now: number) =>
  usableBatches(batches, now).reduce((sum, { remainingMs }) => sum + Number(remainingMs), 0)

/** When the first of the usable boost time expires; 0 when there is none. */
export function nearestBoostExpiry(batches: Batches, now: number) {
  const expiries = usableBatches(batches, now).map(({ expiresAt }) => quantumTimeValue(expiresAt))
  return expiries.length > 0 ? Math.min(...expiries) : 0
}

/** The temporary state until it expires, even if the snapshot carries it longer. */
export function activeTemporary(snapshot: QuantumSnapshot, now: number) {
  const { temporaryState: state, temporaryExpiresAt, effectiveSource, effectiveState } = snapshot
  const remaining = quantumTimeValue(temporaryExpiresAt) - now
  if (!state || remaining <= 0) return undefined
  return { state, remaining, isInEffect: effectiveSource === 'TEMPORARY' || effectiveState.code === state.code }
}
