import type { ObjectDirective } from 'vue'

const HOLD_MS = 500
/** How far a finger or the mouse may stray, in px, before the press is a scroll or a drag. */
const SLACK = 10

type Handler = (() => unknown) | undefined

const watched = new WeakMap<HTMLElement, { handler: Handler; stop(): void }>()

function listen(element: HTMLElement) {
  const listening = new AbortController()
  const { signal } = listening
  let press: { start: PointerEvent; timer: ReturnType<typeof setTimeout> } | undefined
  /** From a long press to the next press: what the browser makes of the same touch is swallowed. */
  let wasHeld = false

  function cancel() {
    clearTimeout(press?.timer)
    press = undefined
  }

  function fire() {
    cancel()
    wasHeld = true
    watched.get(element)?.handler?.()
  }

  function begin(start: PointerEvent) {
    cancel()
    wasHeld = false
    const isListenedTo = watched.get(element)?.handler
    if (isListenedTo && start.isPrimary && start.button === 0) press = { start, timer: setTimeout(fire, HOLD_MS) }
  }

  function follow({ clientX, clientY }: PointerEvent) {
    if (press && Math.hypot(clientX - press.start.clientX, clientY - press.start.clientY) > SLACK) cancel()
  }

  /** Android asks for its own menu after a hold of its own length, and would cancel ours. */
  function replaceSystemMenu(event: Event) {
    if (press && press.start.pointerType !== 'mouse') fire()
    if (wasHeld) event.preventDefault()
  }

  function stopClickAfterHold(event: MouseEvent) {
    const isByKeyboard = event.detail === 0
    if (!wasHeld || isByKeyboard) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  element.addEventListener('pointerdown', begin, { signal })
  element.addEventListener('pointermove', follow, { signal })
  element.addEventListener('contextmenu', replaceSystemMenu, { signal })
  element.addEventListener('click', stopClickAfterHold, { signal, capture: true })
  for (const end of ['pointerup', 'pointercancel', 'pointerleave']) element.addEventListener(end, cancel, { signal })

  return () => {
    cancel()
    listening.abort()
  }
}

/** `v-long-press="() => copy(orderNo)"`, by finger or mouse. A long press is no click; without a handler it is one. */
export const vLongPress: ObjectDirective<HTMLElement, Handler> = {
  mounted(element, { value }) {
    element.style.setProperty('-webkit-touch-callout', 'none')
    watched.set(element, { handler: value, stop: listen(element) })
  },
  updated(element, { value }) {
    const entry = watched.get(element)
    if (entry) entry.handler = value
  },
  beforeUnmount: element => watched.get(element)?.stop(),
}
