import type { AppInfo, AuthorizeSetting, DeviceInfo, HostRuntime, Rect } from '@/kit/host'
import { onEvent, provideHostObject, sendEvent } from '../host'
import { recall } from '../memory'
import { HOSTED, playedMiniProgram } from '../platform'
import { answerLater, answerNow } from '../script'
import { presentSheet } from '../sheet'

const DEVICES: Record<DeviceInfo['osName'], Omit<DeviceInfo, 'osName' | 'deviceType'>> = {
  android: { osVersion: '15', osBuildNumber: 'AP3A.241105.007', brand: 'Norvik', model: 'N12 Pro' },
  ios: { osVersion: '18.2', brand: 'apple', model: 'iPhone 16' },
}

export const phoneOs = () => recall<DeviceInfo['osName']>('os', 'android')

export const statusBarHeight = () => recall('statusBarHeight', 28)

export function menuButtonRect(): Rect {
  const [width, height] = [87, 32]
  const [top, right] = [statusBarHeight() + 7, Math.min(innerWidth, 480) - 7]
  return { top, right, width, height, left: right - width, bottom: top + height }
}

export const appInfo = (): AppInfo => ({
  appVersion: '3.0.5',
  appVersionCode: 509,
  resourceVersion: '3.0.5',
  resourceVersionCode: 509,
  packageName: phoneOs() === 'android' ? 'example.voltara.app' : undefined,
  ...recall<Partial<AppInfo>>('appInfo', {}),
})

export const permissions = (): AuthorizeSetting => ({
  locationAuthorized: 'not determined',
  cameraAuthorized: 'authorized',
  albumAuthorized: 'authorized',
  ...recall<Partial<AuthorizeSetting>>('permissions', {}),
})

export const isAppInstalled = (app: string) => recall('installedApps', ['wechat', 'alipay', 'qq']).includes(app)

type Opener = (url: string) => { ok: boolean }

const claims: { pattern: RegExp; open: Opener }[] = []

/** Lets another part of the phone play the app or the site behind these addresses. */
export const claimAddresses = (pattern: RegExp, open: Opener) => claims.push({ pattern, open })

/** The user goes to another app, does something there, and comes back. */
export async function visitOtherApp(errand: () => Promise<unknown>) {
  window.simulatedPhone.leaveApp()
  await errand()
  window.simulatedPhone.enterApp()
}

function openAddress(url: string, title: string) {
  const claim = claims.find(({ pattern }) => pattern.test(url))
  if (claim) return claim.open(url)
  void presentSheet({ title, text: url, choices: { '返回 Voltara': true } })
  return { ok: true }
}

provideHostObject<HostRuntime>(
  'VoltaraRuntime',
  {
    get miniProgram() {
      return playedMiniProgram()
    },
    getDeviceInfo: () => ({ osName: phoneOs(), deviceType: 'phone', ...DEVICES[phoneOs()] }),
    getAppInfo: appInfo,
    getStatusBarHeight: statusBarHeight,
    getMenuButtonRect: () => playedMiniProgram() && menuButtonRect(),
    getAuthorizeSetting: permissions,
    isAppInstalled,
    openUrl: (url, reply) => answerLater('openUrl', url, reply, () => openAddress(url, '已在其他应用中打开')),
    openWeb: (url, reply) => answerLater('openWeb', url, reply, () => openAddress(url, '已在应用内浏览器中打开')),
    quit: () =>
      answerNow('quit', undefined, () => void presentSheet({ title: '已回到桌面', choices: { '返回 Voltara': true } })),
    ...(recall('hostEvents', true) && !playedMiniProgram() && { sendEvent, onEvent }),
  },
  HOSTED,
)
