import { ref } from 'vue'
import { useTimer } from '@/tamsel/composables/use-timer'
import type { Id } from '@/tamsel/request'

/** In px: from where a move is a swipe, and from where it reveals or hides. */
const SWIPE_FROM = 24
const SHIFT_FROM = 36
/** A tap this soon after a swipe is the swipe's own end. */
const AFTER_SWIPE_MS = 60

interface Touching {
  touches: ArrayLike<{ clientX: number; clientY: number }>
}

/** Rows that a swipe to the left shifts off an action behind them, one at a time. */
export function useRowSwipe() {
  const revealedId = ref<Id>()
  const timer = useTimer()
  let start: { x: number; y: number } | undefined
  let isSwiping = false

  function hide() {
    revealedId.value = undefined
  }

  function begin(id: Id, { touches }: Touching) {
    const touch = touches[0]
    start = touch && { x: touch.clientX, y: touch.clientY }
    timer.stop()
    isSwiping = false
    if (revealedId.value !== id) hide()
  }

  function follow(id: Id, { touches }: Touching) {
    const touch = touches[0]
    if (!start || !touch) return
    const [right, down] = [touch.clientX - start.x, touch.clientY - start.y]
    if (Math.abs(right) < Math.max(SWIPE_FROM, Math.abs(down))) return
    isSwiping = true
    if (right < -SHIFT_FROM) revealedId.value = id
    else if (right > SHIFT_FROM) hide()
  }

  function end() {
    start = undefined
    timer.after(AFTER_SWIPE_MS, () => {
      isSwiping = false
    })
  }

  /** Whether the tap is the swipe's: it has ended one, or has only put a shifted row back. */
  function takesTap() {
    if (isSwiping) return true
    const wasRevealed = revealedId.value !== undefined
    hide()
    return wasRevealed
  }

  const listenersOf = (id: Id) => ({
    touchstartPassive: (event: Touching) => begin(id, event),
    touchmovePassive: (event: Touching) => follow(id, event),
    touchend: end,
    touchcancel: end,
  })

  return { revealedId, listenersOf, takesTap }
}
