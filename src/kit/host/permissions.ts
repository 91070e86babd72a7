import { hostObject } from '.'

export interface PermissionAnswer {
  granted: string[]
  /** Refused for good: the system will not ask again. */
  deniedAlways: string[]
}

/** `window.VoltaraPermissions` */
export interface HostPermissions {
  /** Android's runtime permissions, by their full names. */
  request(permissions: string[], answer: (result: PermissionAnswer) => void): void
  openAppSettings(): void
}

const hostPermissions = () => hostObject<HostPermissions>('VoltaraPermissions')

/** For an Android host (`isAndroidHost`). iOS and browsers ask by themselves, when the thing is first used. */
export function requestAndroidPermissions(permissions: string[]) {
  return new Promise<PermissionAnswer>(resolve => {
    const host = hostPermissions()
    if (host) host.request(permissions, resolve)
    else resolve({ granted: [], deniedAlways: [] })
  })
}

/** Opens the app's page in the system settings. False in a plain browser, which lets no page into its settings. */
export function openAppSettings() {
  const host = hostPermissions()
  host?.openAppSettings()
  return !!host
}
