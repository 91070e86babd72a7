import { defineEvent } from './events'

const foreground = defineEvent('app foreground')
const background = defineEvent('app background')

document.addEventListener('visibilitychange', () => (document.hidden ? background : foreground).emit())

/** Every return to the foreground; not the launch. Listeners run in the order they were added. */
export const onAppShow = foreground.on
export const onAppHide = background.on

export const isAppInForeground = () => !document.hidden

/** An app in the background draws no frames, so nobody waits longer than this for one. */
const LONGEST_FRAME_MS = 200

/** For work that the user is not waiting for: it lets what is on the screen be drawn first. */
export const afterNextPaint = () =>
  new Promise<void>(resolve => {
    requestAnimationFrame(() => setTimeout(resolve))
    setTimeout(resolve, LONGEST_FRAME_MS)
  })

const splash = () => document.getElementById('splash')

export function closeSplashScreen() {
  splash()?.toggleAttribute('hidden', true)
}

/** There is nothing to show, so the splash screen says so and offers to load the app again. */
export function failSplashScreen(error: unknown) {
  console.error('[Pages] The first screen did not load', error)
  splash()?.toggleAttribute('hidden', false)
  splash()?.querySelector('[role=alert]')?.toggleAttribute('hidden', false)
  splash()
    ?.querySelector('button')
    ?.addEventListener('click', () => location.reload())
}
