/** The halves of a double tap come within this time, and land this close together (in px). */
const DOUBLE_TAP_MS = 300
const SPREAD = 24
/** What comes over a page and goes again. */
const LAYERS = '[role="dialog"], [role="alertdialog"], .v-mask'

let last: { tap: PointerEvent; layer: Element | null } | undefined

const isSecondHalf = (first: PointerEvent, tap: PointerEvent) =>
  tap.timeStamp - first.timeStamp < DOUBLE_TAP_MS &&
  Math.hypot(tap.clientX - first.clientX, tap.clientY - first.clientY) < SPREAD

/**
 * Drops the second half of a double tap when a dialog has come or gone since the first. It would answer a question that
 * nobody has read, or press what lies under a closing sheet.
 */
export function stopStrayTap(tap: PointerEvent) {
  // A key's click and one that the app hands on have no detail.
  const isFingers = tap.detail > 0 && tap.pointerType !== 'mouse'
  if (!isFingers || !(tap.target instanceof Element)) return

  const layer = tap.target.closest(LAYERS)
  if (last && layer !== last.layer && isSecondHalf(last.tap, tap)) {
    // A third may follow.
    last.tap = tap
    tap.stopPropagation()
    tap.preventDefault()
  } else last = { tap, layer }
}
