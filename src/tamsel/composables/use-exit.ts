import { computed, shallowRef, watch } from 'vue'
import { usePage } from '@/kit/pages'
import { redirect } from '@/tamsel/router'
import { useTimer } from './use-timer'

/** A page to put in this one's place, or any other move, such as `back`. */
export type Move = { path: string; params?: object } | (() => unknown)

type Exit = { stage: 'delayed' } | { stage: 'due'; move: Move } | { stage: 'made' }

/**
 * Leaves the page, once: the first move that is asked for holds. An answer may come after the user has gone elsewhere,
 * and must not close or replace that page, so a move is made only while this one is uppermost.
 */
export function useExit() {
  const page = usePage()
  const timer = useTimer()
  const exit = shallowRef<Exit>()

  function make(move: Move) {
    exit.value = { stage: 'made' }
    if (typeof move === 'function') move()
    else redirect(move.path, move.params)
  }

  /** For a page that has nothing left to show: under a covering page the move waits for the user's return. */
  function leave(move: Move) {
    exit.value ??= { stage: 'due', move }
  }

  /** For a move that follows a toast: it is dropped once the user has gone elsewhere. */
  function leaveAfter(ms: number, move: Move) {
    if (exit.value || !page.isTop) return
    exit.value = { stage: 'delayed' }
    timer.after(ms, () => make(move))
  }

  function reset() {
    timer.stop()
    exit.value = undefined
  }

  watch(
    () => page.isTop && exit.value?.stage === 'due' && exit.value.move,
    due => due && make(due),
  )
  // A page that its move has only covered can be left anew when the user is back on it.
  watch(
    () => page.isTop,
    isTop => exit.value?.stage === (isTop ? 'made' : 'delayed') && reset(),
    { flush: 'sync' },
  )

  return { leave, leaveAfter, isLeaving: computed(() => exit.value !== undefined) }
}
