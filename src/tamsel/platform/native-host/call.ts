// The app's one door to the operator's native host. Calls give answers, never exceptions: null is "no answer".
import { hostObject, hostRuntime } from '@/kit/host'
import { within } from '@/tamsel/helper/async'
import { invokeHostBridge } from './invoke'
import { type HostResult, normalizeHostResult } from './result'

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

type HostOperation = keyof typeof HOST_EVENTS

/** `window.MrwHost`: the plugin of the oldest hosts. Its methods take a callback, after the payload if there is one. */
type LegacyPlugin = Record<string, ((...input: unknown[]) => void) | undefined>

const QUICK_CALL_LIMIT_MS = 5000

export const hasHostEvents = () => !!hostRuntime()?.sendEvent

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

function callLegacyPlugin(operation: string, payload?: object) {
  return new Promise<HostResult | null>(resolve => {
    const plugin = hostObject<LegacyPlugin>('MrwHost')
    if (typeof plugin?.[operation] !== 'function') return resolve(null)
    try {
      plugin[operation](...(payload ? [payload] : []), (answer: unknown) => resolve(normalizeHostResult(answer)))
    } catch (error) {
      console.error(`[MrwHost] ${operation} failed`, error)
      resolve(null)
    }
  })
}

const isInTable = (operation: string): operation is HostOperation => Object.hasOwn(HOST_EVENTS, operation)

/** As a host event where the host has them, else through its Android bridge. Other operations are the old plugin's. */
export function callHost(operation: HostOperation | (string & {}), payload?: object) {
  if (!isInTable(operation)) return callLegacyPlugin(operation, payload)
  return (hasHostEvents() ? sendHostEvent : invokeHostBridge)(HOST_EVENTS[operation], payload)
}

/** For what start-up, navigation or an update check waits for: a silent host counts as failed. */
export function quickCall(operation: HostOperation, payload?: object): Promise<HostResult | null> {
  return within(QUICK_CALL_LIMIT_MS, callHost(operation, payload), { ok: false, code: 'TIMEOUT' })
}
