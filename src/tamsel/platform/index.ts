import { getDeviceInfo, isAppInstalled, isOnline } from '@/kit/device'
import { capsule, navbarHeight } from './bar-metrics'
import { device } from './device'
import { platformName } from './name'
import { pay } from './pay'
import { ownProviderName, useProvider } from './provider'
import { share } from './share'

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

  get capsule() {
    return capsule()
  },

  get os() {
    return getDeviceInfo().osName
  },

  /** The navigation bar's height in px, status bar included. */
  get navbar() {
    return navbarHeight()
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
