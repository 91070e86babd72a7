import { type Area, useMouseDrag } from './mouse-drag'

/** Desktop browsers cannot all make a `TouchEvent`; the controls read no more than where its fingers are. */
function touch(target: EventTarget, type: 'touchstart' | 'touchmove' | 'touchend', { clientX, clientY }: MouseEvent) {
  const changedTouches = [{ clientX, clientY }]
  const touches = type === 'touchend' ? [] : changedTouches
  target.dispatchEvent(Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches, changedTouches }))
}

/** Lets a mouse swipe the controls inside this element, which listen to fingers only. */
export function useMouseSwipe(area: Area) {
  useMouseDrag(area, (target, at) => {
    // Dragging on a video's own controls moves its playhead.
    if (target instanceof HTMLVideoElement && target.controls) return undefined
    let last = at
    touch(target, 'touchstart', at)
    return {
      move(to) {
        last = to
        touch(target, 'touchmove', to)
      },
      end: () => touch(target, 'touchend', last),
    }
  })
}
