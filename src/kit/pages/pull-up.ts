import { fire, type Page } from './page'

/** How far the finger must travel, in px. */
const LEAST_PULL = 40

/** A page that is too short to scroll never scrolls to its end: there a finger that pulls it up asks for more. */
export function usePullUp(page: Page) {
  let start: { x: number; y: number } | undefined

  function begin({ touches: [touch] }: TouchEvent) {
    const { scroller, closers } = page
    const canPull = scroller && scroller.scrollHeight <= scroller.clientHeight && closers.size === 0
    start = canPull && touch ? { x: touch.clientX, y: touch.clientY } : undefined
  }

  function end({ changedTouches: [touch] }: TouchEvent) {
    if (!start || !touch) return
    const up = start.y - touch.clientY
    if (up >= Math.max(LEAST_PULL, Math.abs(touch.clientX - start.x))) fire(page, 'onReachBottom')
  }

  return { begin, end }
}
