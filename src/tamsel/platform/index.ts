import { getDeviceInfo, isAppInstalled, isOnline } from '@/kit/device'
import { menuButtonRect, unitsToPx } from '@/kit/screen'
import { device, statusBarHeight } from './device'
import { platformName } from './name'
import { pay } from './pay'
import { ownProviderName, useProvider } from './provider'
import { share } from './share'

const NAVBAR_ROW_UNITS = 88
/** It takes no room, and is as high as the app's own capsule of buttons. */
const NO_CAPSULE = { width: 0, height: 32, right: 0 }

export const $platform = {
  get name() {
    return platformName()
  },

  /** The name of the platform's own login provider. */
  get provider() {
    return ownProviderName()
  },

  useProvider,
  device,

  /** A mini program's capsule button. In styles the room it takes is `var(--capsule)`. */
  get capsule() {
    return menuButtonRect() ?? NO_CAPSULE
  },

  get os() {
    return getDeviceInfo().osName
  },

  /** The navigation bar's height in px, status bar included. */
  get navbar() {
    return statusBarHeight() + unitsToPx(NAVBAR_ROW_UNITS)
  },

  get isWechatInstalled() {
    return isAppInstalled('wechat')
  },

  checkNetwork: async () => isOnline(),
  pay,
  share,

  /** Unless `silent`, it says on Android how the check went and opens the update page. The updater loads on first use. */
  checkUpdate: async (silent = false, bypassThrottle = false) =>
    (await import('./update/runtime')).checkUpdate(silent, bypassThrottle),
}
