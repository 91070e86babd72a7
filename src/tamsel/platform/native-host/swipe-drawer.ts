import { hostRuntime } from '@/kit/host'
import { newUuidV4, UUID_V4_PATTERN } from '@/tamsel/helper/id'
import { textOf } from '@/tamsel/helper/text'
import { hasHostEvents, sendHostEvent } from './call'
import { type HostResult, normalizeHostResult } from './result'

const SET_DRAWER = 'webview.setDrawer'
const READY_LIMIT_MS = 3000

interface SwipeDrawer {
  pageId?: string
  isActive(): boolean
  /** True while the host has the gesture, so that the page's own can be switched off. */
  setNativeGesture(isHosts: boolean): void
  navigateBack(direction: 'left' | 'right'): void
}

/** Hands a page's back-swipe to the host, for one swipe. The returned function takes it back. */
export function attachSwipeDrawer({ pageId = newUuidV4(), isActive, setNativeGesture, navigateBack }: SwipeDrawer) {
  if (!hasHostEvents() || !UUID_V4_PATTERN.test(pageId)) return () => {}

  let state: 'waiting' | 'ready' | 'detached' = 'waiting'
  const readyLimit = setTimeout(detach, READY_LIMIT_MS)

  function handOverGesture(isHosts: boolean) {
    try {
      setNativeGesture(isHosts)
    } catch {
      detach()
    }
  }

  function detach() {
    if (state === 'detached') return
    const wasReady = state === 'ready'
    state = 'detached'
    clearTimeout(readyLimit)
    if (wasReady) handOverGesture(false)
    void sendHostEvent(SET_DRAWER, { pageId, active: false })
  }

  function hear(answer: HostResult | null) {
    if (state === 'detached' || answer?.pageId !== pageId) return
    const { ok, type, eventId, direction } = answer
    if (!isActive() || ok !== true || type === 'closed') return detach()

    if (state === 'waiting' && type === 'ready') {
      state = 'ready'
      clearTimeout(readyLimit)
      handOverGesture(true)
    } else if (state === 'ready' && type === 'swipe' && UUID_V4_PATTERN.test(textOf(eventId))) {
      if (direction !== 'left' && direction !== 'right') return
      detach()
      navigateBack(direction)
    }
  }

  try {
    // The host answers this one event again and again, for as long as the drawer lives.
    hostRuntime()?.sendEvent?.(SET_DRAWER, { pageId, active: true }, answer => hear(normalizeHostResult(answer)))
  } catch {
    detach()
  }
  return detach
}
