// The phone's keyboard, as far as a page can tell: by the height that its window loses.
import { defineEvent } from './events'
import { TEXT_ENTRY, visibleBand } from './screen'

/** A viewport that loses less height than this has lost a toolbar, not made room for the keyboard. */
const LOWEST_KEYBOARD = 120

const keyboardMoved = defineEvent<{ height: number }>('keyboard height')
export const onKeyboardHeightChange = keyboardMoved.on

let heightWithoutKeyboard = window.innerHeight
let keyboardHeight = 0

export const isKeyboardOpen = () => keyboardHeight > 0

function followKeyboard() {
  const { height } = visibleBand()
  if (!document.activeElement?.matches(TEXT_ENTRY)) heightWithoutKeyboard = window.innerHeight
  const lost = Math.round(heightWithoutKeyboard - height)
  const next = lost >= LOWEST_KEYBOARD ? lost : 0
  if (next === keyboardHeight) return
  keyboardHeight = next
  keyboardMoved.emit({ height: next })
}

window.visualViewport?.addEventListener('resize', followKeyboard)
