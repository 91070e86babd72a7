import { mallReviewMode } from '@/tamsel/config/mall-review'
import { sleep } from '@/tamsel/helper/async'
import { getTenantId } from '@/tamsel/request'
import { getInstallId } from '../device'
import { getActiveApiBase, getActiveWebsocketUrl } from '../runtime-config'
import type { NativeWebEntry } from '../webview-entry'
import { buildHostRuntimeConfig } from './config'
import type { SyncSession } from './module'
import { type OpeningResult, openWebviewCommunication } from './webview'

export const ENTRY_OPEN_WINDOW_MS = 135_000
export const MOST_ENTRY_ATTEMPTS = 5
const PAUSE_STEP_MS = 500
const WATCH_STEP_MS = 100

const LOOKUP_CODES = ['ENTRY_LOOKUP_FAILED', 'ENTRY_LOOKUP_TIMEOUT']
const SILENT_HOST_CODES = ['TIMEOUT', 'CONFIG_TIMEOUT', 'SESSION_TIMEOUT', 'NO_ACK']

export interface EntryOpenResult extends OpeningResult {
  /** On a failure that ends the retries. */
  attempts?: number
}

const CANCELLED = Object.freeze({ ok: false, code: 'CANCELLED' })

/** A host that stays silent while opening may have opened the page after all, so that is never repeated. */
export function isRetryableEntryError({ code, nativeCode, stage }: OpeningResult) {
  const reason = nativeCode || code || ''
  const isBeforeOpening = stage === 'CONFIG' || stage === 'SESSION'
  return LOOKUP_CODES.includes(reason) || (isBeforeOpening && SILENT_HOST_CODES.includes(reason))
}

async function waitWhileActive(ms: number, isActive: () => boolean) {
  const end = Date.now() + ms
  while (Date.now() < end && isActive()) await sleep(Math.min(WATCH_STEP_MS, end - Date.now()))
}

async function attemptOpen(entry: NativeWebEntry, syncSession: SyncSession, isActive: () => boolean) {
  let config: ReturnType<typeof buildHostRuntimeConfig>
  try {
    config = buildHostRuntimeConfig(getInstallId(), getActiveApiBase(), getActiveWebsocketUrl(), getTenantId())
  } catch {
    const message = '网页通信配置读取失败（CONFIG_READ_FAILED），请重试'
    return { ok: false, code: 'CONFIG_SYNC_FAILED', nativeCode: 'CONFIG_READ_FAILED', message }
  }
  return openWebviewCommunication(entry, syncSession, isActive, config ?? null)
}

/** Has the host open one of its own web pages, for as long as `isWanted` holds and the time window lasts. */
export async function openNativeEntryWithRetry(
  entry: NativeWebEntry,
  syncSession: SyncSession,
  isWanted: () => boolean,
  { onAttempt }: { onAttempt?: (attempt: number, most: number) => void } = {},
): Promise<EntryOpenResult> {
  if (mallReviewMode.value) return { ok: false, code: 'FEATURE_DISABLED', message: '当前版本未开放此功能' }
  const deadline = Date.now() + ENTRY_OPEN_WINDOW_MS
  const isActive = () => isWanted() && Date.now() < deadline

  for (let attempts = 1; isActive(); attempts++) {
    onAttempt?.(attempts, MOST_ENTRY_ATTEMPTS)
    const result = await attemptOpen(entry, syncSession, isActive)
    if (result.ok) return result
    if (!isActive()) break
    if (attempts === MOST_ENTRY_ATTEMPTS || !isRetryableEntryError(result)) return { ...result, attempts }
    await waitWhileActive(attempts * PAUSE_STEP_MS, isActive)
  }
  return CANCELLED
}
