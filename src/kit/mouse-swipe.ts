import { onWatcherCleanup, type Ref, watch } from 'vue'

/** How far the mouse may stray, in px, for a press to remain a click. */
const CLICK_SLACK = 5

/** Desktop browsers cannot all make a `TouchEvent`; the controls read no more than its `touches`. */
function touch(target: EventTarget, type: 'touchstart' | 'touchmove' | 'touchend', at?: MouseEvent) {
  const touches = at ? [{ clientX: at.clientX, clientY: at.clientY }] : []
  target.dispatchEvent(Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches }))
}

/** Lets a mouse swipe the controls inside this element, which listen to fingers only. A swipe is no click. */
export function useMouseSwipe(area: Readonly<Ref<HTMLElement | null>>) {
  let press: { target: EventTarget; x: number; y: number } | undefined
  let isSwipe = false

  function begin(event: PointerEvent) {
    isSwipe = false
    if (event.pointerType !== 'mouse' || event.button !== 0 || !event.target) return
    // Dragging on a video's own controls moves its playhead.
    if (event.target instanceof HTMLVideoElement && event.target.controls) return
    press = { target: event.target, x: event.clientX, y: event.clientY }
    touch(press.target, 'touchstart', event)
  }

  function follow(event: PointerEvent) {
    if (!press) return
    isSwipe ||= Math.hypot(event.clientX - press.x, event.clientY - press.y) > CLICK_SLACK
    touch(press.target, 'touchmove', event)
  }

  function end() {
    if (press) touch(press.target, 'touchend')
    press = undefined
  }

  function stopClickAfterSwipe(event: MouseEvent) {
    const isByKeyboard = event.detail === 0
    if (isSwipe && !isByKeyboard) event.stopPropagation()
  }

  watch(
    area,
    element => {
      if (!element) return
      const listening = new AbortController()
      const { signal } = listening
      element.addEventListener('pointerdown', begin, { signal })
      element.addEventListener('dragstart', event => event.preventDefault(), { signal })
      element.addEventListener('click', stopClickAfterSwipe, { signal, capture: true })
      window.addEventListener('pointermove', follow, { signal })
      window.addEventListener('pointerup', end, { signal })
      window.addEventListener('pointercancel', end, { signal })
      onWatcherCleanup(() => listening.abort())
    },
    { flush: 'post' },
  )
}
