// Calls the host's Android class, once it is attached.
import { hostObject, isAndroidHost } from '@/kit/host'
import { sleep } from '@/tamsel/helper/async'
import type { BridgeMethod, DirectBridge } from './direct-bridge'
import { parseHostResult } from './result'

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
export function askBridge<Method extends BridgeMethod>(
  method: Method,
  ...input: Parameters<Required<DirectBridge>[Method]>
) {
  const bridge = directBridge() as Record<string, (...input: (string | undefined)[]) => unknown> | undefined
  if (!bridge?.[method]) throw new TypeError(`MrwDirectBridge has no method ${method}`)
  return parseHostResult(bridge[method](...input))
}

/** The method's answer, or null whatever went wrong. */
export async function callDirectBridge<Method extends BridgeMethod>(
  method: Method,
  ...input: Parameters<Required<DirectBridge>[Method]>
) {
  try {
    return (await waitForBridge()) ? askBridge(method, ...input) : null
  } catch {
    return null
  }
}
