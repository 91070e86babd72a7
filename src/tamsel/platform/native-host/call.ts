// The app's one door to the operator's native host. Calls give answers, never exceptions: null is "no answer".
import { hostRuntime } from '@/kit/host'
import { isRecord } from '@/tamsel/helper/record'

export const HOST_EVENTS = Object.freeze({
  configureHost: 'host.configure',
  openModule: 'module.open',
  setSession: 'auth.setSession',
  getSession: 'auth.getSession',
  clearSession: 'auth.clearSession',
  showRewardedAd: 'ad.rewarded.show',
  prepareRewardedAd: 'ad.rewarded.prepare',
  showNativeFeed: 'ad.nativeFeed.show',
  updateNativeFeedGeometry: 'ad.nativeFeed.geometry',
  setNativeFeedVisibility: 'ad.nativeFeed.visibility',
  destroyNativeFeed: 'ad.nativeFeed.destroy',
  listWgtModules: 'module.list',
  installWgtModuleUpdate: 'module.installUpdate',
  cacheSelectedImage: 'image.cacheSelected',
})

/** Calls for the session and the configuration hold up start-up and navigation, so they end after this time. */
export const QUICK_CALL_LIMIT_MS = 5000

export interface HostResult {
  ok?: boolean
  code?: string
  message?: string
  [field: string]: unknown
}

/** Some hosts answer in JSON text. What is no record is no answer. */
export function normalizeHostResult(answer: unknown): HostResult | null {
  try {
    const result: unknown = typeof answer === 'string' ? JSON.parse(answer) : answer
    return isRecord(result) ? result : null
  } catch {
    return null
  }
}

/** Sends a host event by its name and waits for the answer, without a limit. */
export function sendHostEvent(event: string, payload: object = {}) {
  return new Promise<HostResult | null>(resolve => {
    const runtime = hostRuntime()
    if (!runtime?.sendEvent) return resolve(null)
    try {
      runtime.sendEvent(event, payload, answer => resolve(normalizeHostResult(answer)))
    } catch (error) {
      console.error(`[Native Host] ${event} failed`, error)
      resolve(null)
    }
  })
}

export const callHost = (operation: keyof typeof HOST_EVENTS, payload?: object) =>
  sendHostEvent(HOST_EVENTS[operation], payload)
