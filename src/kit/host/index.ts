/**
 * The one door to the phone's host, which puts its objects on `window` before the app starts. In a plain browser
 * there are none, and whatever needs one can say so at once.
 */
export function hostObject<Shape>(name: string) {
  return Reflect.get(window, name) as Shape | undefined
}

/** "denied" is for good: the system will not ask again. */
export type AuthorizeState = 'authorized' | 'denied' | 'not determined'
export type AuthorizeSetting = Record<'locationAuthorized' | 'cameraAuthorized' | 'albumAuthorized', AuthorizeState>

export interface DeviceInfo {
  osName: 'ios' | 'android'
  osVersion: string
  osBuildNumber?: string
  brand: string
  model: string
  deviceType: string
  /** "devtools" in a development simulator, which cannot do all that a phone can. */
  platform?: string
  /** How fast the phone is, from 0 up, where the host has measured it. */
  benchmarkLevel?: number
}

export interface AppInfo {
  appVersion: string
  appVersionCode: number
  /** The running resource package, which a hot update moves ahead of the installed app. */
  resourceVersion: string
  resourceVersionCode: number
  packageName?: string
  channel?: string
}

export interface Rect {
  left: number
  top: number
  right: number
  bottom: number
  width: number
  height: number
}

export type MiniProgramName = 'WechatMiniProgram' | 'alipayMiniProgram'

/** `window.VoltaraRuntime`: the container that the app runs in. */
export interface HostRuntime {
  /** A mini program's container names itself here; the operator's own host leaves it out. */
  readonly miniProgram?: MiniProgramName
  getDeviceInfo(): DeviceInfo
  getAppInfo(): AppInfo
  /** In CSS pixels: the page begins under the status bar. */
  getStatusBarHeight(): number
  /** A mini program's container lays a capsule of its own buttons over the navigation bar. */
  getMenuButtonRect?(): Rect | undefined
  getAuthorizeSetting(): AuthorizeSetting
  isAppInstalled(app: 'wechat' | 'alipay'): boolean
  /** Hands an address to the system browser or to the app that owns its scheme. */
  openUrl(url: string, answer: (result: { ok: boolean }) => void): void
  /** Shows a web page over the app, in a view of the host's own that has none of these objects. It may be anybody's. */
  openWeb(url: string, answer: (result: { ok: boolean }) => void): void
  quit(): void
  /** Named host events. A host too old to have them leaves these out. */
  sendEvent?(name: string, payload: object, answer: (result: unknown) => void): void
  /** What the host sends by itself. Several may listen to one event; the returned function stops this listener only. */
  onEvent?(name: string, listener: (payload: unknown) => void): () => void
}

export const hostRuntime = () => hostObject<HostRuntime>('VoltaraRuntime')

/** The operator's own host. A mini program's container has no native modules, ads or packages, and never quits. */
export const appHost = () => (hostRuntime()?.miniProgram ? undefined : hostRuntime())

export const isAndroidHost = () => appHost()?.getDeviceInfo().osName === 'android'

export function onHostEvent(name: string, listener: (payload: unknown) => void) {
  return hostRuntime()?.onEvent?.(name, listener) ?? (() => {})
}
