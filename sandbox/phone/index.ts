// The simulated phone: each file under parts/ puts some of the host's objects on `window` or answers some of its events.
import { answerAgain, tellApp } from './host'
import { recall, remember } from './memory'
import { calls } from './script'

import.meta.glob(['./parts/*.ts', '!./parts/*.test.ts'], { eager: true })

// A computer without a network still reaches itself.
if (!navigator.onLine) Object.defineProperty(navigator, 'onLine', { value: true })

function setForeground(isInFront: boolean) {
  Object.defineProperty(document, 'hidden', { value: !isInFront, configurable: true })
  document.dispatchEvent(new Event('visibilitychange'))
}

/** For tests, and for a developer at the console: `simulatedPhone.remember('os', 'ios')`. */
const simulatedPhone = {
  calls,
  recall,
  remember,
  tellApp,
  pressBackKey: () => tellApp('app.backKey'),
  swipeDrawer: (direction: 'left' | 'right') =>
    answerAgain('webview.setDrawer', { type: 'swipe', eventId: crypto.randomUUID(), direction }),
  leaveApp: () => setForeground(false),
  enterApp: () => setForeground(true),
}

declare global {
  interface Window {
    simulatedPhone: typeof simulatedPhone
  }
}

window.simulatedPhone = simulatedPhone
