// Keeps the field that is being filled in where it can be seen. The browser does that too, but knows nothing of bars.
import { readonly, ref } from 'vue'
import { activeRoot } from './layer'
import { barAt, staysPut, TEXT_ENTRY, unitsToPx, visibleBand } from './screen'

/** Free around a field, in units: enough for its error line. */
const CLEARANCE = 48
const MARKED_WRONG = '.v-field.bad, [aria-invalid="true"]'
const CONTROL = 'input, textarea, select, button, [tabindex]'

function scrollerOf({ parentElement: parent }: Element): Element | undefined {
  if (!parent) return undefined
  const scrolls = parent.scrollHeight > parent.clientHeight && getComputedStyle(parent).overflowY === 'auto'
  if (scrolls) return parent
  return staysPut(parent) ? undefined : scrollerOf(parent)
}

/** What the keyboard and the bars, which may stand on each other, leave of the scroller above and below the field. */
function freeBand(scroller: Element, field: Element) {
  const { left, width } = field.getBoundingClientRect()
  const edgesOfBarAt = (y: number) => barAt(left + width / 2, y, field)?.getBoundingClientRect()
  const frame = scroller.getBoundingClientRect()
  const { offsetTop, height } = visibleBand()

  let top = Math.max(frame.top, offsetTop)
  let bottom = Math.min(frame.bottom, offsetTop + height)
  for (let bar = edgesOfBarAt(top + 1); bar && bar.bottom > top; bar = edgesOfBarAt(top + 1)) top = bar.bottom
  for (let bar = edgesOfBarAt(bottom - 1); bar && bar.top < bottom; bar = edgesOfBarAt(bottom - 1)) bottom = bar.top
  return { top, bottom }
}

function scrollClear(scroller: Element, field: Element) {
  const band = freeBand(scroller, field)
  if (band.bottom <= band.top) return
  const { top, bottom, height } = field.getBoundingClientRect()
  const clearance = Math.max(0, Math.min(unitsToPx(CLEARANCE), (band.bottom - band.top - height) / 2))
  const roomAbove = top - clearance - band.top
  const hiddenBelow = bottom + clearance - band.bottom
  scroller.scrollTop += Math.min(roomAbove, Math.max(0, hiddenBelow))
}

function bringIntoView(field: Element) {
  const scroller = scrollerOf(field)
  if (!scroller) return
  scrollClear(scroller, field)
  // That may have made a sticky bar stick, or let one go.
  scrollClear(scroller, field)
}

/** Focuses the entry with this `name`, or else the first that shows an error, in the uppermost popup or page. */
export function focusWrongField(name: string) {
  const root = activeRoot()
  const field = root?.querySelector(`[name="${name}"]`) ?? root?.querySelector(MARKED_WRONG)
  if (!field) return
  const control = field.matches(CONTROL) ? field : field.querySelector(CONTROL)
  if (control instanceof HTMLElement) control.focus({ preventScroll: true })
  bringIntoView(field)
}

const isTypingNow = ref(false)

/** Whether a field has the focus that brings up the keyboard. */
export const isTyping = readonly(isTypingNow)

function followFocus() {
  isTypingNow.value = document.activeElement?.matches(TEXT_ENTRY) ?? false
}

// A focused field that is removed may go without a word: then the next tap finds out.
for (const event of ['focusin', 'focusout', 'click']) document.addEventListener(event, followFocus)

export function keepFocusedFieldInView() {
  // A frame later: the tap that gave the focus ends where it began, and the bars have taken their new places.
  const look = () =>
    requestAnimationFrame(() => {
      if (document.activeElement?.matches(TEXT_ENTRY)) bringIntoView(document.activeElement)
    })
  document.addEventListener('focusin', look)
  window.visualViewport?.addEventListener('resize', look)
}
