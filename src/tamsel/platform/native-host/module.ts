import { textOf } from '@/tamsel/helper/text'
import { callHost } from './call'
import { applyHostConfig, lastHostConfig } from './config'
import type { HostResult } from './result'

/** Hands the login session to the host. */
export type SyncSession = () => Promise<HostResult | null>

async function isHandedOver(syncSession?: SyncSession) {
  try {
    return (await syncSession?.())?.ok !== false
  } catch {
    return false
  }
}

/** A module talks to the backend by itself, so it opens only once the host knows the line and the member. */
export async function openNativeModule(
  moduleId: string,
  params: object = {},
  syncSession?: SyncSession,
): Promise<HostResult | null> {
  const sent = lastHostConfig()
  const configured = await sent?.answer
  if (sent && configured?.ok === false) {
    // The user is asked to try again, and that try must not meet the same old answer.
    if (sent === lastHostConfig()) void applyHostConfig(sent.config)
    return { ok: false, code: 'HOST_CONFIG_FAILED', message: textOf(configured.message) || '宿主运行配置失败，请重试' }
  }
  if (!(await isHandedOver(syncSession))) {
    return { ok: false, code: 'SESSION_SYNC_FAILED', message: '登录状态同步失败，请重试' }
  }
  return callHost('openModule', { moduleId, ...params })
}
