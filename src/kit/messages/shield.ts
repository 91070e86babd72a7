// While something is loading, or a toast wants to be read, taps on the page are withheld.
import { messages } from './state'

/** The way back of a page's bar, and the tabs. */
const WAYS_OUT = '[aria-label^="返回"], .v-tabbar button'

export const isTouchBlocked = () => !!messages.toast?.mask || (messages.loading.count > 0 && messages.loading.mask)

/** On a slow line a page can read for long, and whoever does not want to wait for it leaves. */
function openWayOut(element: unknown) {
  const isHeld = messages.toast?.mask || messages.loading.holdsPage
  return isHeld || !(element instanceof Element) ? null : element.closest<HTMLElement>(WAYS_OUT)
}

/** The shield is drawn a moment after it is asked for; this stops a second tap that arrives before that. */
export function stopBlockedTap(event: Event) {
  if (!isTouchBlocked() || openWayOut(event.target)) return
  event.stopPropagation()
  event.preventDefault()
}

/** The shield lies over the ways out too, and hands on the taps that are meant for them. */
export function passShield({ clientX, clientY }: MouseEvent) {
  const [, beneath] = document.elementsFromPoint(clientX, clientY)
  openWayOut(beneath)?.click()
}
