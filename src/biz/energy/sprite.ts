import { onWatcherCleanup, ref, watch } from 'vue'

/** A picture of equal cells, read row by row. */
export interface Sprite {
  /** Its path on the picture host. */
  picture: string
  columns: number
  rows: number
  /** The cells that are played, in order. */
  cells: number[]
  frameMs: number
}

/** 0 to `last`, without those skipped. */
export const cellsTo = (last: number, skipped: number[] = []) =>
  Array.from({ length: last + 1 }, (_, cell) => cell).filter(cell => !skipped.includes(cell))

/** The `background-position` that shows one frame. */
export function framePosition({ columns, rows, cells }: Sprite, frame: number) {
  const cell = cells[frame % cells.length] ?? 0
  const along = (index: number, count: number) => `${(index / Math.max(1, count - 1)) * 100}%`
  return `${along(cell % columns, columns)} ${along(Math.floor(cell / columns), rows)}`
}

/** By frame time: a list of two hundred sprites runs on one timer, and on none while all of them rest. */
const beats = new Map<number, { timer: ReturnType<typeof setInterval>; steps: Set<() => void> }>()

function joinBeat(frameMs: number, step: () => void) {
  const steps = beats.get(frameMs)?.steps ?? new Set()
  const stepAll = () => {
    for (const each of steps) each()
  }
  if (steps.size === 0) beats.set(frameMs, { steps, timer: setInterval(stepAll, frameMs) })
  steps.add(step)

  return () => {
    steps.delete(step)
    if (steps.size > 0) return
    clearInterval(beats.get(frameMs)?.timer)
    beats.delete(frameMs)
  }
}

/** Counts frames of that many ms, and keeps its count while there is no frame time. */
export function useFrames(frameMs: () => number | undefined) {
  const frame = ref(0)
  watch(frameMs, ms => ms && onWatcherCleanup(joinBeat(ms, () => frame.value++)), { immediate: true })
  return frame
}
