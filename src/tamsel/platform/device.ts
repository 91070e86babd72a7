// Tells the backend which installation and device a request comes from.

import { getAppInfo, getDeviceInfo } from '@/kit/device'
import { getWindowInfo } from '@/kit/screen'
import { getStorage, setStorage } from '@/kit/storage'
import { randomText } from '@/tamsel/helper/id'
import type { PlatformName } from './name'

const INSTALL_ID_KEY = 'mrw_app_install_id'

/**
 * H5 and WechatOfficialAccount share 20, so a code cannot be turned back into a platform name.
 */
export const TERMINAL_CODES: Record<PlatformName, number> = {
  App: 31,
  H5: 20,
  WechatOfficialAccount: 20,
  WechatMiniProgram: 10,
  alipayMiniProgram: 0,
}

/**
 * Headers not listed here are cut at USUAL_MAX_LENGTH.
 */
const DEVICE_HEADER_MAX_LENGTHS: Record<string, number> = {
  'X-Device-Type': 32,
  'X-Device-Platform': 20,
  'X-App-Version-Code': 16,
  'X-WGT-Version-Code': 16,
}
const USUAL_MAX_LENGTH = 64

export type DeviceIdentityHeaders = Record<string, string>

/**
 * The upper bound equals USUAL_MAX_LENGTH.
 */
export const isInstallId = (text: string) => /^[\w.:-]{16,64}$/.test(text)

/** In the shape of a version-4 UUID that begins with the time of the installation. */
function newInstallId() {
  // The time has 11 hex digits at present, so the random digits begin within the second group. The
  // slices below skip digits 12 and 16, whose places the fixed "4" and "a" take. The result has 36
  // characters and so passes isInstallId.
  const hex = Date.now().toString(16) + randomText(32, 16)
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-a${hex.slice(17, 20)}-${hex.slice(20, 32)}`
}

/**
 * Keeps one id for the whole run when storage throws; otherwise each call would make up another.
 */
let unstoredInstallId: string | undefined

export function getInstallId() {
  try {
    // A missing value becomes a short text such as "undefined", which fails the 16-character
    // minimum and leads to a new id.
    const stored = String(getStorage(INSTALL_ID_KEY))
    if (isInstallId(stored)) return stored
    const id = newInstallId()
    // If this write throws, the id just made is dropped and the one held in memory is returned.
    setStorage(INSTALL_ID_KEY, id)
    return id
  } catch {
    unstoredInstallId ??= newInstallId()
    return unstoredInstallId
  }
}

/** A header may hold printable ASCII only. */
export const sanitizeHeaderValue = (value: unknown, maxLength: number) =>
  String(value ?? '')
    .replace(/[^ -~]/g, '')
    .trim()
    .slice(0, maxLength)

/**
 * Takes a function rather than its result, so that an error while reading the device is caught
 * here and costs only these headers, not the request.
 */
function cleanHeaders(read: () => Record<string, unknown>): DeviceIdentityHeaders {
  try {
    const cleaned = Object.entries(read()).map(([name, value]) => [
      name,
      sanitizeHeaderValue(value, DEVICE_HEADER_MAX_LENGTHS[name] ?? USUAL_MAX_LENGTH),
    ])
    // Values that are missing or empty after cleaning are left out, so no header is sent blank.
    return Object.fromEntries(cleaned.filter(([, value]) => value))
  } catch (error) {
    console.warn('[Device Headers]', error)
    return {}
  }
}

function deviceFacts() {
  const { brand, model, deviceType, osName, osVersion, osBuildNumber } = getDeviceInfo()
  const { packageName, appVersion, appVersionCode, channel } = getAppInfo()
  return {
    'X-App-Package-Name': osName === 'android' ? packageName : '',
    'X-Device-Brand': brand,
    'X-Device-Model': model,
    'X-Device-Type': deviceType,
    'X-Device-Platform': osName,
    'X-OS-Version': osVersion,
    'X-App-Version': appVersion,
    'X-App-Version-Code': appVersionCode,
    'X-OS-Build-Number': osBuildNumber,
    'X-App-Channel': channel || 'android',
  }
}

let identity: DeviceIdentityHeaders | undefined

/** Built once per process. */
export function deviceHeaders() {
  // The install id stands outside cleanHeaders and is therefore present even when the device facts
  // cannot be read. Callers share this one object, so changing it would change later requests too.
  identity ??= { 'X-App-Install-Id': getInstallId(), ...cleanHeaders(deviceFacts) }
  return identity
}

/** @public */
export const wgtVersionHeaders = () =>
  cleanHeaders(() => {
    // Read anew on each call, unlike deviceHeaders.
    const { resourceVersion, resourceVersionCode } = getAppInfo()
    return { 'X-WGT-Version-Name': resourceVersion, 'X-WGT-Version-Code': resourceVersionCode }
  })

/** The window as it was at start. In styles the status bar's height is `var(--status-bar)`. */
export const device = getWindowInfo()

/**
 * A height of 0 also falls back to the top safe-area inset.
 */
export const statusBarHeight = () => device.statusBarHeight || device.safeAreaInsets.top
