import { ref } from 'vue'
import { fire, type Page } from './page'

/** How far the indicator must travel, in px, for letting go to refresh. */
export const PULL_THRESHOLD = 64
const RESISTANCE = 0.5

/** Follows a finger that drags the page down from its very top. */
export function usePullDown(page: Page) {
  const distance = ref(0)
  let start: { x: number; y: number } | undefined

  function touchstart({ touches: [touch] }: TouchEvent) {
    const canPull =
      page.isReady && !page.isRefreshing && page.closers.size === 0 && (page.scroller?.scrollTop ?? 0) <= 0
    start = canPull && touch ? { x: touch.clientX, y: touch.clientY } : undefined
  }

  function touchmove({ touches: [touch] }: TouchEvent) {
    if (!start || !touch) return
    const down = touch.clientY - start.y
    const isOtherGesture = distance.value === 0 && down < Math.abs(touch.clientX - start.x)
    if (isOtherGesture) start = undefined
    else distance.value = Math.min(Math.max(down, 0) * RESISTANCE, PULL_THRESHOLD * 1.5)
  }

  function touchcancel() {
    start = undefined
    distance.value = 0
  }

  function touchend() {
    if (distance.value >= PULL_THRESHOLD) {
      page.isRefreshing = true
      fire(page, 'onPullDownRefresh')
    }
    touchcancel()
  }

  const listeners = { touchstartPassive: touchstart, touchmovePassive: touchmove, touchend, touchcancel }
  return { distance, listeners: page.style.enablePullDownRefresh ? listeners : {} }
}
