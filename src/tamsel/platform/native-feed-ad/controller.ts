// The life of one slot's ad: hidden → loading → loaded → shown, and back to hidden on any trouble.
import { latestOnly } from '@/tamsel/helper/async'
import type { NativeFeedGeometry } from './geometry'
import { buildFeedShowRequest, type FeedShowHandle, type NativeFeedStateEvent, showFeedAd } from './host-view'
import type { EnabledFeedPlacement, FeedQuery, NativeFeedPlacement } from './placement'

const NATIVE_TIMEOUT_MS = 10_000
const RELOAD_DELAY_MS = 500

export interface FeedAdSnapshot {
  phase: 'loading' | 'loaded' | 'shown'
  placement: EnabledFeedPlacement
  /** None until the host has taken the ad on. */
  view?: FeedShowHandle
}

interface FeedSlot {
  resolvePlacement(query: FeedQuery): Promise<NativeFeedPlacement>
  canDraw(placement: EnabledFeedPlacement): boolean
  /** Where the slot is once it can be seen; null when a newer load or an unload takes over first. */
  waitUntilInSight(isCurrent: () => boolean): Promise<NativeFeedGeometry | null>
  shouldReloadFeed(): boolean
  /** What to draw; nothing while the slot is hidden. */
  onSnapshot(snapshot: FeedAdSnapshot | undefined): void
  onStateChange(event: NativeFeedStateEvent): void
}

export function createFeedAdController(slot: FeedSlot) {
  const loads = latestOnly()
  let snapshot: FeedAdSnapshot | undefined
  /** The host's time limit while loading, the wait for a reload afterwards. */
  let timer: ReturnType<typeof setTimeout> | undefined

  function publish(next: FeedAdSnapshot | undefined) {
    snapshot = next
    slot.onSnapshot(next)
  }

  function unload() {
    loads.cancel()
    clearTimeout(timer)
    snapshot?.view?.destroy()
    publish(undefined)
  }

  function handleNativeState({ state, code }: NativeFeedStateEvent, query: FeedQuery) {
    if (!snapshot) return
    clearTimeout(timer)
    if (state === 'loaded' || state === 'shown') return publish({ ...snapshot, phase: state })
    const deservesAnother = snapshot.phase !== 'loading' && code.toUpperCase() !== 'USER_CLOSED'
    unload()
    if (deservesAnother && slot.shouldReloadFeed()) timer = setTimeout(load, RELOAD_DELAY_MS, query)
  }

  function startTimeLimit() {
    clearTimeout(timer)
    timer = setTimeout(unload, NATIVE_TIMEOUT_MS)
  }

  async function load(query: FeedQuery) {
    unload()
    const isCurrent = loads.begin()
    const placement = await slot.resolvePlacement(query)
    if (!isCurrent() || !placement.enabled || !slot.canDraw(placement)) return

    publish({ phase: 'loading', placement })
    const geometry = await slot.waitUntilInSight(isCurrent)
    if (!geometry || !isCurrent()) return

    const earlyEvents: NativeFeedStateEvent[] = []
    const onState = (event: NativeFeedStateEvent) => {
      if (!isCurrent()) return
      if (snapshot?.view) handleNativeState(event, query)
      else earlyEvents.push(event)
      slot.onStateChange(event)
    }
    // The host has its time to answer, and then the same again to load the ad.
    startTimeLimit()
    const view = await showFeedAd(buildFeedShowRequest(query, placement, geometry), onState)
    if (!isCurrent()) return view?.destroy()
    if (!view) return unload()

    publish({ phase: 'loading', placement, view })
    startTimeLimit()
    for (const event of earlyEvents) handleNativeState(event, query)
  }

  return { load, unload }
}
