import { ref } from 'vue'
import type { AiOrder } from '@/biz/studio/api'
import { isWorkFinished } from '@/biz/studio/work-status'
import { useTimer } from '@/tamsel/composables/use-timer'
import type { Id } from '@/tamsel/request'

const SWIPE_PX = 24
const OPEN_PX = 36
/** The tap that ends a swipe arrives a moment after the finger has lifted. */
const TAP_AFTER_SWIPE_MS = 60

type Touched = { touches: ArrayLike<{ clientX: number; clientY: number }> }

/** Swiping a finished work to the left uncovers its "删除". One row is open at a time. */
export function useWorkSwipe() {
  const swipedWorkId = ref<Id>()
  const timer = useTimer()
  let start = { clientX: 0, clientY: 0 }
  let isSwiping = false

  function startWorkSwipe(work: AiOrder, { touches }: Touched) {
    start = { clientX: touches[0]?.clientX ?? 0, clientY: touches[0]?.clientY ?? 0 }
    isSwiping = false
    timer.stop()
    if (swipedWorkId.value !== work.id) swipedWorkId.value = undefined
  }

  function moveWorkSwipe(work: AiOrder, { touches }: Touched) {
    const { clientX, clientY } = touches[0] ?? start
    const across = clientX - start.clientX
    if (!isWorkFinished(work) || Math.abs(across) < Math.max(SWIPE_PX, Math.abs(clientY - start.clientY))) return
    isSwiping = true
    if (Math.abs(across) > OPEN_PX) swipedWorkId.value = across < 0 ? work.id : undefined
  }

  const resetWorkSwipe = () => timer.after(TAP_AFTER_SWIPE_MS, () => (isSwiping = false))

  const swipeListeners = (work: AiOrder) => ({
    touchstart: (event: Touched) => startWorkSwipe(work, event),
    touchmove: (event: Touched) => moveWorkSwipe(work, event),
    touchend: resetWorkSwipe,
    touchcancel: resetWorkSwipe,
  })

  /** A tap that ends a swipe, or closes an open row, does nothing else. */
  function takesTap() {
    if (isSwiping) return true
    const wasOpen = swipedWorkId.value !== undefined
    swipedWorkId.value = undefined
    return wasOpen
  }

  return { swipedWorkId, swipeListeners, takesTap }
}

export type SwipeListeners = ReturnType<typeof useWorkSwipe>['swipeListeners']
