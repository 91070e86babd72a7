// Where the app runs. This module is light: a page that only has to tell the platforms apart needs no more of `$platform`.
import { isWechatBrowser } from '@/kit/device'
import { hostObject, hostRuntime, type MiniProgramName } from '@/kit/host'

export type PlatformName = 'App' | 'H5' | 'WechatOfficialAccount' | MiniProgramName

export function platformName(): PlatformName {
  const runtime = hostRuntime()
  if (runtime) return runtime.miniProgram ?? 'App'
  // An Android host may bring its bridge class and nothing else.
  if (hostObject('MrwDirectBridge')) return 'App'
  return isWechatBrowser() ? 'WechatOfficialAccount' : 'H5'
}

/** Under the operator's own host. */
export const isApp = () => platformName() === 'App'

/** In any browser, WeChat's own included. */
export const isBrowser = () => ['H5', 'WechatOfficialAccount'].includes(platformName())

export const isMiniProgram = () => platformName().includes('MiniProgram')

/** In WeChat's browser or its mini program. */
export const isInWechat = () => platformName().startsWith('Wechat')

export type PlatformKind = 'app' | 'h5' | 'mini'

/** The key for a table with one row for each kind of platform. */
export const platformKind = (): PlatformKind => (isBrowser() ? 'h5' : isMiniProgram() ? 'mini' : 'app')
