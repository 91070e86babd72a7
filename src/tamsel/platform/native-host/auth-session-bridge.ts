// Asks the host for its login session. The app's own session is shared with the host by the user store.
import { hostRuntime } from '@/kit/host'
import { fieldsOf, isRecord } from '@/tamsel/helper/record'
import { HOST_EVENTS } from './call'

export interface HostAuthSession {
  token: string
  /** As the host sends it. */
  expiresTime: unknown
  userInfo: Record<string, unknown>
  tenantId: string
}

/** The host's latest answer. */
export let cachedHostAuthSession: HostAuthSession | null = null

function readSession(answer: unknown): HostAuthSession | null {
  const { data } = fieldsOf(answer)
  const payload = isRecord(data) ? data : fieldsOf(answer)
  const token = payload.accessToken || payload.token
  if (!token || payload.state === 'anonymous') return null
  const userInfo = fieldsOf(payload.user || payload.userInfo)
  return {
    token: String(token),
    expiresTime: payload.accessTokenExpiresAt ?? payload.expiresTime ?? '',
    userInfo,
    tenantId: String(payload.tenantId || payload.tid || userInfo.tenantId || userInfo.tid || ''),
  }
}

/** Whether the question could be sent. */
export function requestHostAuthSession(onSession?: (session: HostAuthSession | null) => void) {
  const runtime = hostRuntime()
  if (typeof runtime?.sendEvent !== 'function') return false
  try {
    runtime.sendEvent(HOST_EVENTS.getSession, {}, answer => {
      cachedHostAuthSession = readSession(answer)
      onSession?.(cachedHostAuthSession)
    })
    return true
  } catch (error) {
    console.warn(`[Native Host] ${HOST_EVENTS.getSession} failed`, error)
    return false
  }
}
