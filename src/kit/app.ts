import { defineEvent } from './events'

const foreground = defineEvent('app foreground')
const background = defineEvent('app background')

document.addEventListener('visibilitychange', () => (document.hidden ? background : foreground).emit())

/** Every return to the foreground; not the launch. Listeners run in the order they were added. */
export const onAppShow = foreground.on
export const onAppHide = background.on

export const isAppInForeground = () => !document.hidden

export function closeSplashScreen() {
  document.getElementById('splash')?.remove()
}
