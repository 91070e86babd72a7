/*
 * Keeps one placement and one running request, each tied to its key, so callers with the same key
 * share a single load. `invalidate` also raises `generation`, so a load that started earlier still
 * answers its caller but is no longer kept.
 */
import type { RewardedPlacement } from './placement'

const MAX_AGE_MS = 300_000

let entry: { key: string; placement: RewardedPlacement; expiresAt: number } | undefined
let inFlight: { key: string; promise: Promise<RewardedPlacement> } | undefined
let generation = 0

const get = (key: string) => (entry?.key === key && entry.expiresAt > Date.now() ? entry.placement : null)

async function loadAndKeep(key: string, load: () => Promise<RewardedPlacement>) {
  const startedIn = generation
  const placement = await load()
  if (placement.enabled && startedIn === generation) {
    // An absent or zero `expiresAt` sets no limit of its own, which leaves five minutes from now.
    const expiresAt = Math.min(placement.expiresAt || Number.POSITIVE_INFINITY, Date.now() + MAX_AGE_MS)
    entry = { key, placement, expiresAt }
  }
  return placement
}

async function prepare(key: string, load: () => Promise<RewardedPlacement>) {
  const fresh = get(key)
  if (fresh) return fresh
  if (inFlight?.key === key) return inFlight.promise
  const promise = loadAndKeep(key, load).finally(() => {
    // A newer request may have taken the slot meanwhile, and an older one must not clear it.
    if (inFlight?.promise === promise) inFlight = undefined
  })
  inFlight = { key, promise }
  return promise
}

function invalidate() {
  generation++
  entry = undefined
  inFlight = undefined
}

/** Keeps the last enabled placement, so that a tap on a video does not wait for it. A disabled one is asked again. */
export const placementCache = { get, prepare, invalidate }
