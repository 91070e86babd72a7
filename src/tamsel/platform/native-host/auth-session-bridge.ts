// Asks the host for its login session. The app's own session is shared with the host by the user store.
import { hostRuntime } from '@/kit/host'
import { HOST_EVENTS } from './call'
import { sessionInAnswer } from './session'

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
  const session = sessionInAnswer(answer)
  if (!session) return null
  const { token, expiresTime, userInfo, tid } = session
  return { token, expiresTime, userInfo, tenantId: String(tid || '') }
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
