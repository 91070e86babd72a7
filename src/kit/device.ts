import { isWebAddress, localAddress, protocolOf } from './address'
import { KitError } from './error'
import { type AppInfo, type AuthorizeSetting, type DeviceInfo, hostRuntime } from './host'
import { leaveSpareEntry } from './pages/history'

export const BUILT_VERSION = { name: '3.0.5', code: 509 }
const FORBIDDEN_PROTOCOLS = ['', 'javascript:', 'vbscript:', 'data:', 'blob:', 'file:', 'intent:']

function browserDeviceInfo(): DeviceInfo {
  const agent = navigator.userAgent
  const apple = /iPhone|iPad|iPod|Macintosh/.exec(agent)?.[0]
  return {
    osName: apple ? 'ios' : 'android',
    osVersion: /(?:Android|OS) (\d[\d._]*)/.exec(agent)?.[1]?.replaceAll('_', '.') ?? '',
    brand: apple ? 'apple' : '',
    model: apple ?? /Android [\d.]+; ([^;)]+)/.exec(agent)?.[1] ?? '',
    deviceType: /Mobile/.test(agent) ? 'phone' : 'pc',
  }
}

export const getDeviceInfo = () => hostRuntime()?.getDeviceInfo() ?? browserDeviceInfo()

export const userAgent = () => navigator.userAgent

export const isWechatBrowser = () => /MicroMessenger/i.test(navigator.userAgent)

export const getAppInfo = (): AppInfo =>
  hostRuntime()?.getAppInfo() ?? {
    appVersion: BUILT_VERSION.name,
    appVersionCode: BUILT_VERSION.code,
    resourceVersion: BUILT_VERSION.name,
    resourceVersionCode: BUILT_VERSION.code,
  }

async function browserPermission(name: PermissionName) {
  const status = await navigator.permissions?.query({ name }).catch(() => undefined)
  return ({ granted: 'authorized', denied: 'denied', prompt: 'not determined' } as const)[status?.state ?? 'prompt']
}

/** Reads the permissions; it never asks for one. A browser has no album to be allowed into. */
export async function getAppAuthorizeSetting(): Promise<AuthorizeSetting> {
  return (
    hostRuntime()?.getAuthorizeSetting() ?? {
      locationAuthorized: await browserPermission('geolocation'),
      cameraAuthorized: await browserPermission('camera'),
      albumAuthorized: 'not determined',
    }
  )
}

export const isAppInstalled = (app: 'wechat' | 'alipay') =>
  hostRuntime()?.isAppInstalled(app) ?? (app === 'wechat' && isWechatBrowser())

export const isOnline = () => navigator.onLine

/** The address under which another site can send the user back to this page. */
export const currentAddress = () => location.href

/** A browser blocks a new window once the tap is over, as it is after a request. The app's own tab can always go. */
async function openInBrowser(call: 'openUrl' | 'openWeb', address: string) {
  const isTapFresh = Reflect.get(navigator, 'userActivation')?.isActive
  if (call === 'openUrl' && isTapFresh) return void window.open(address, '_blank', 'noopener')
  // First, or the step off it would cancel the departure when a popup closes.
  await leaveSpareEntry()
  location.assign(address)
}

async function open(call: 'openUrl' | 'openWeb', url: string, isAllowed: boolean) {
  if (!isAllowed) throw new KitError(call, 'address not allowed')
  const runtime = hostRuntime()
  if (!runtime) return openInBrowser(call, localAddress(url))
  const { ok } = await new Promise<{ ok: boolean }>(answer => runtime[call](url, answer))
  if (!ok) throw new KitError(call, 'no app can open this address')
}

/** Opens an address in the system browser or in the app that owns its scheme. */
export const openUrl = (url: string) => open('openUrl', url, !FORBIDDEN_PROTOCOLS.includes(protocolOf(url)))

/**
 * Opens a web page over the app, in a view of the host's: for pages that refuse to stand in a frame, as pay pages do.
 * A browser goes there in the app's own tab, and may start the app anew when the user comes back.
 */
export const openInAppWeb = (url: string) => open('openWeb', url, isWebAddress(url))

export const makePhoneCall = (phoneNumber: string) => openUrl(`tel:${phoneNumber.replace(/[^\d+]/g, '')}`)
