// Web pages that talk to the host are opened by the host, once it knows the line and the member.
import { hostRuntime } from '@/kit/host'
import { within } from '@/tamsel/helper/async'
import { textOf } from '@/tamsel/helper/text'
import { INVALID_ENTRY_TEXT, isNativeWebEntry, type NativeWebEntry, WEBVIEW_ENTRY_CODE_PATTERN } from '../webview-entry'
import { hasHostEvents, sendHostEvent } from './call'
import { applyHostConfig, type HostRuntimeConfig, lastHostConfig } from './config'
import type { SyncSession } from './module'
import { type HostResult, normalizeHostResult } from './result'

const OPENING_LIMIT_MS = 25_000

type Stage = 'CONFIG' | 'SESSION' | 'OPEN'

export interface OpeningResult extends HostResult {
  stage?: Stage
  nativeCode?: string
}

const CANCELLED = Object.freeze({ ok: false, code: 'CANCELLED' })

function stageFailure(stage: Stage, answer?: HostResult | null): OpeningResult {
  const nativeCode = WEBVIEW_ENTRY_CODE_PATTERN.test(textOf(answer?.code)) ? answer?.code : 'NO_ACK'
  const failure = {
    CONFIG: { code: 'CONFIG_SYNC_FAILED', message: `网页通信配置同步失败（${nativeCode}），请重试` },
    SESSION: { code: 'SESSION_SYNC_FAILED', message: '登录状态同步失败，请重试；仍失败请重新登录' },
    OPEN: { code: 'OPEN_FAILED', message: '网页通信打开失败，请重试' },
  }
  return { ok: false, stage, nativeCode, ...failure[stage] }
}

function timeoutResult(stage: Stage): OpeningResult {
  const nativeCode = `${stage}_TIMEOUT`
  return { ok: false, code: 'TIMEOUT', stage, nativeCode, message: `网页通信启动超时（${nativeCode}），请重试` }
}

export function cancelWebviewOpen() {
  void sendHostEvent('webview.cancelOpen')
}

function askToOpen({ entryCode, sceneCode }: NativeWebEntry) {
  // Not `sendHostEvent`: a sender that throws is a failure of the stage, not an empty answer.
  return new Promise(answer =>
    hostRuntime()?.sendEvent?.('webview.openCommunicating', { entryCode, sceneCode }, answer),
  )
}

/** Never rejects. `isActive` tells whether the page that asked is still in front. */
export async function openWebviewCommunication(
  entry: NativeWebEntry | null | undefined,
  syncSession: SyncSession,
  isActive: () => boolean,
  hostConfig: HostRuntimeConfig | null | undefined = lastHostConfig()?.config,
): Promise<OpeningResult> {
  if (!isNativeWebEntry(entry)) return { ok: false, code: 'INVALID_ENTRY', message: INVALID_ENTRY_TEXT }
  if (!hasHostEvents()) return { ok: false, code: 'BRIDGE_UNAVAILABLE', message: '当前底座不支持网页通信，请更新 App' }

  const deadline = Date.now() + OPENING_LIMIT_MS
  let stage: Stage = 'CONFIG'
  let isGivenUp = false

  /** The clock is read too, because timers stand still while the app is in the background. */
  function interruption() {
    if (isGivenUp || !isActive()) return CANCELLED
    return Date.now() >= deadline ? timeoutResult(stage) : undefined
  }

  const obstacle = (answer: HostResult | null) =>
    interruption() ?? (answer?.ok === true ? undefined : stageFailure(stage, answer))

  const configure = () => (hostConfig ? applyHostConfig(hostConfig) : { ok: false, code: 'HOST_NOT_CONFIGURED' })

  const runStages = async () => {
    const unconfigured = interruption() ?? obstacle(await configure())
    if (unconfigured) return unconfigured
    stage = 'SESSION'
    const signedOut = obstacle(await syncSession())
    if (signedOut) return signedOut
    stage = 'OPEN'
    return normalizeHostResult(await askToOpen(entry)) ?? { ok: false, code: 'EMPTY_RESPONSE' }
  }

  const result = await within(OPENING_LIMIT_MS, runStages(), undefined).catch(() => stageFailure(stage))
  if (result) return result
  isGivenUp = true
  if (!isActive()) return CANCELLED
  cancelWebviewOpen()
  return timeoutResult(stage)
}
