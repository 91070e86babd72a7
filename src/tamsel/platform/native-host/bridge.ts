// `window.MrwDirectBridge`: the host's Android class. Its methods take texts and answer at once, in JSON; work that
// takes longer is started by one method and polled by another.
import { hostObject, isAndroidHost } from '@/kit/host'
import { sleep } from '@/tamsel/helper/async'
import { parseHostResult } from './result'

export type BridgeMethod =
  | 'invoke'
  | 'poll'
  | 'pollRealname'
  | 'pickImages'
  | 'pollPickedImages'
  | 'startPortraitGallery'
  | 'pollPortraitGallery'
  | 'startPortraitCamera'
  | 'pollPortraitCamera'
  | 'saveMediaToGallery'
  | 'deleteCachedImage'
  | 'verifyApk'
  | 'startFileVerification'
  | 'pollFileVerification'
  | 'installVerifiedApk'

/** Older hosts lack some of the methods. */
export type DirectBridge = Partial<Record<BridgeMethod, (...input: string[]) => unknown>>

const WAITS = 100
const WAIT_MS = 50

const directBridge = () => hostObject<DirectBridge>('MrwDirectBridge')

/** The bridge is there, or the host is one that may still attach it. */
export const mayHaveBridge = () => !!directBridge() || isAndroidHost()

/** Whether the bridge is there right now and offers this method. */
export const hasBridgeMethod = (method: BridgeMethod) => typeof directBridge()?.[method] === 'function'

/** An Android host may attach the class a moment after the start. Nowhere else is there anything to wait for. */
export async function waitForBridge() {
  for (let waits = 0; waits < WAITS && !directBridge() && isAndroidHost(); waits++) await sleep(WAIT_MS)
  return !!directBridge()
}

/** Throws when the method is missing, fails or answers broken JSON. */
export function askBridge(method: BridgeMethod, ...input: string[]) {
  const bridge = directBridge()
  if (!bridge?.[method]) throw new TypeError(`MrwDirectBridge has no method ${method}`)
  return parseHostResult(bridge[method](...input))
}

/** The method's answer, or null whatever went wrong. */
export async function callDirectBridge(method: BridgeMethod, ...input: string[]) {
  try {
    return (await waitForBridge()) ? askBridge(method, ...input) : null
  } catch {
    return null
  }
}
