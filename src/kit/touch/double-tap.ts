import type { Page } from '../pages/page'
import { topPage } from '../pages/stack'
import { visibleBand } from '../screen'

/** The taps of a double tap come within this time of each other, and land this close together (in px). */
const DOUBLE_TAP_MS = 500
const SPREAD = 24
/** What comes over a page and goes again; and a card that a tap removes, as the next one moves up under the finger. */
const LAYERS = '[role="dialog"], [role="alertdialog"], .v-mask, .v-removable'

let last:
  | { tap: PointerEvent; y: number; height: number; row: Element | null; layer: Element | null; page?: Page }
  | undefined

/** The system counts a mouse's quick clicks, and some count taps: also those on a disabled button, which reach nobody. */
const isSecondHalf = (first: PointerEvent, tap: PointerEvent, down: number) =>
  (tap.detail > 1 || (tap.pointerType !== 'mouse' && tap.timeStamp - first.timeStamp < DOUBLE_TAP_MS)) &&
  Math.hypot(tap.clientX - first.clientX, down) < SPREAD

/** Going back shows nothing new: the arrow may be tapped several times. */
const hasCome = (page?: Page, former?: Page) => !!page && page !== former && page.depth >= (former?.depth ?? 0)

/**
 * Drops the second half of a double tap when a dialog has come or gone since the first, or a page has come. It would
 * answer a question that nobody has read, or press what lies under a closing sheet. The same goes for the keyboard,
 * which lifts a bar or a dialog's buttons under the finger. What stands in the tapped row is spared.
 */
export function stopStrayTap(tap: PointerEvent) {
  // A key's click and one that the app hands on have no detail.
  if (tap.detail === 0 || !(tap.target instanceof Element)) return

  const layer = tap.target.closest(LAYERS)
  const page = topPage.value
  const { height, offsetTop } = visibleBand()
  // Where on the glass, since the page may have moved behind the finger.
  const y = tap.clientY - offsetTop
  const isLifted = last && height < last.height && !last.row?.contains(tap.target)
  if (
    last &&
    (isLifted || layer !== last.layer || hasCome(page, last.page)) &&
    isSecondHalf(last.tap, tap, y - last.y)
  ) {
    // A third may follow.
    Object.assign(last, { tap, y })
    tap.stopPropagation()
    tap.preventDefault()
  } else last = { tap, y, height, row: tap.target.parentElement, layer, page }
}
