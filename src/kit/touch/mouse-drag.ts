// What a finger does by itself, for the mouse of a desktop browser: it drags.
import { onWatcherCleanup, type Ref, watch } from 'vue'

/** How far the mouse may stray, in px, for a press to remain a click. */
const CLICK_SLACK = 5

export type Area = Readonly<Ref<HTMLElement | null>>

interface Drag {
  move(to: MouseEvent): void
  end?(): void
}

/** Follows each press inside the area that `grab` takes up. A drag is no click. */
export function useMouseDrag(area: Area, grab: (target: Element, at: MouseEvent) => Drag | undefined) {
  let press: { drag: Drag; x: number; y: number } | undefined
  let hasMoved = false

  function begin(event: PointerEvent) {
    hasMoved = false
    if (event.pointerType !== 'mouse' || event.button !== 0 || !(event.target instanceof Element)) return
    const drag = grab(event.target, event)
    press = drag && { drag, x: event.clientX, y: event.clientY }
  }

  function follow(event: PointerEvent) {
    if (!press) return
    hasMoved ||= Math.hypot(event.clientX - press.x, event.clientY - press.y) > CLICK_SLACK
    press.drag.move(event)
  }

  function end() {
    press?.drag.end?.()
    press = undefined
  }

  function stopBrowsersOwnDrag(event: Event) {
    if (press) event.preventDefault()
  }

  function stopClickAfterDrag(event: MouseEvent) {
    const isByKeyboard = event.detail === 0
    if (hasMoved && !isByKeyboard) event.stopPropagation()
  }

  watch(
    area,
    element => {
      if (!element) return
      const listening = new AbortController()
      const { signal } = listening
      element.addEventListener('pointerdown', begin, { signal })
      element.addEventListener('dragstart', stopBrowsersOwnDrag, { signal })
      element.addEventListener('selectstart', stopBrowsersOwnDrag, { signal })
      element.addEventListener('click', stopClickAfterDrag, { signal, capture: true })
      window.addEventListener('pointermove', follow, { signal })
      window.addEventListener('pointerup', end, { signal })
      window.addEventListener('pointercancel', end, { signal })
      onWatcherCleanup(() => listening.abort())
    },
    { flush: 'post' },
  )
}

function sidewaysRowAround(element: Element | null): Element | undefined {
  if (!element) return undefined
  const scrolls = element.scrollWidth > element.clientWidth && getComputedStyle(element).overflowX === 'auto'
  return scrolls ? element : sidewaysRowAround(element.parentElement)
}

/** Lets a mouse drag the rows inside this element that scroll sideways: they have no scroll bar to take hold of. */
export function useMouseDraggedRows(area: Area) {
  useMouseDrag(area, (target, at) => {
    const row = sidewaysRowAround(target)
    if (!row) return undefined
    const heldAt = row.scrollLeft + at.clientX
    return { move: to => row.scrollTo({ left: heldAt - to.clientX, behavior: 'instant' }) }
  })
}
