// Apart from `$platform`, because the bars are in the first script and its providers and payments are not.
import { menuButtonRect, unitsToPx } from '@/kit/screen'
import { statusBarHeight } from './device'

const NAVBAR_ROW_UNITS = 88
/** It takes no room, and is as high as the app's own capsule of buttons. */
const NO_CAPSULE = { width: 0, height: 32, right: 0 }

/** In px, status bar included. */
export const navbarHeight = () => statusBarHeight() + unitsToPx(NAVBAR_ROW_UNITS)

/** A mini program's capsule button. In styles the room it takes is `var(--capsule)`. */
export const capsule = () => menuButtonRect() ?? NO_CAPSULE
