import { ref, watch } from 'vue'
import { useTimer } from '@/tamsel/composables/use-timer'

const STEP_MS = 420
const LEAST_SWIPE_PX = 35

export type Direction = 1 | -1

/** Forward for a finger that went left; nothing for one that hardly moved. */
export function swipeDirection(startX: number, endX: number): Direction | undefined {
  if (Math.abs(endX - startX) <= LEAST_SWIPE_PX) return undefined
  return endX < startX ? 1 : -1
}

/** One step of the carousel at a time. `slide` is the class of what moves with it. */
export function useStepping(move: (direction: Direction) => void, isActive: () => boolean) {
  const slide = ref<'stage-left' | 'stage-right'>()
  const timer = useTimer()

  function rest() {
    timer.stop()
    slide.value = undefined
  }

  function step(direction: Direction) {
    if (slide.value) return
    move(direction)
    slide.value = direction > 0 ? 'stage-left' : 'stage-right'
    timer.after(STEP_MS, rest)
  }

  watch(isActive, rest)

  return { slide, step }
}
