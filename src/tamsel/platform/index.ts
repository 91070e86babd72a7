import { getDeviceInfo, isAppInstalled, isOnline } from '@/kit/device'
import { unitsToPx } from '@/kit/screen'
import { device, statusBarHeight } from './device'
import { platformName } from './name'
import { pay } from './pay'
import { OWN_PROVIDER, useProvider } from './provider'
import { share } from './share'

const NAVBAR_ROW_UNITS = 88

export const $platform = {
  get name() {
    return platformName()
  },

  /** The platform's own login provider. */
  provider: OWN_PROVIDER,
  useProvider,
  device,
  /** The room that a mini program's capsule button would take in the navigation bar; the app has none. */
  capsule: { width: 0, height: 0, right: 0 },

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
