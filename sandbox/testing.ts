// For unit tests that run through the real request layer: the stand-in backend answers `fetch`, without a port.
import { randomUUID } from 'node:crypto'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, vi } from 'vitest'
import { hideToast } from '@/kit/messages'
import { messages } from '@/kit/messages/state'
import type { Answer } from '@/tamsel/request'
import { connectSession } from '@/tamsel/startup/session'
import { useUserStore } from '@/tamsel/stores/user'
import { backendControls } from './backend/core/client'
import { backend } from './backend/core/server'

/** Gives every test of the file a fresh backend world, empty storage and fresh stores. */
export function useStandIn() {
  let world = ''
  let openCalls = 0

  async function send(url: string, { method, headers, body }: RequestInit) {
    const withWorld = new Headers(headers)
    withWorld.set('x-world', world)
    return backend.request(url, { method, headers: withWorld, body })
  }

  async function fetchFromStandIn(url: string, init: RequestInit = {}) {
    init.signal?.throwIfAborted()
    const aborted = new Promise<never>((_, reject) => init.signal?.addEventListener('abort', reject))
    openCalls++
    const response = await Promise.race([send(url, init), aborted]).finally(() => openCalls--)
    if (response.status === 302) throw new TypeError('Failed to fetch')
    return response
  }

  const controls = backendControls(async (path, body) => {
    const response = await send(path, { method: 'POST', body })
    return { status: response.status, text: await response.text() }
  })

  beforeEach(() => {
    world = randomUUID()
    localStorage.clear()
    hideToast()
    setActivePinia(createPinia())
    connectSession()
    vi.stubGlobal('fetch', fetchFromStandIn)
  })
  afterEach(() => vi.unstubAllGlobals())

  return {
    ...controls,
    /** Gives the app a session of this member (10001 when absent), as a login would, and loads nothing. */
    async signIn(memberId?: number | string) {
      const { accessToken, refreshToken, expiresTime, userId } = await controls.openSession(memberId)
      useUserStore().setToken(accessToken, refreshToken, expiresTime, userId)
    },
    /** Waits until the app's calls have been answered, and those that their answers led to. */
    async settled() {
      for (let quietTurns = 0; quietTurns < 5; quietTurns = openCalls > 0 ? 0 : quietTurns + 1) await nextTurn()
    },
    /** The text of the toast that shows now. */
    toast: () => messages.toast?.title,
  }
}

/** The `data` of a call that has to succeed; anything else fails the test with the backend's words. */
export async function granted<Data>(call: Promise<Answer<Data>>) {
  const answer = await call
  if (!answer || answer.code !== 0 || answer.data === undefined || answer.data === null)
    throw new Error(`The call was not granted: ${JSON.stringify(answer)}`)
  return answer.data
}
