// The line to the backend: which API base a request waits on, and when it moves to another.
import {
  apiBaseCandidates,
  getActiveApiBase,
  nextApiBaseCandidate,
  probeApiBases,
  setActiveApiBase,
} from '@/tamsel/platform/runtime-config'
import type { Failure } from './failure-text'
import type { RequestConfig } from './types'

const READS = ['GET', 'HEAD', 'OPTIONS']
const LINE_IS_DOWN = [0, 502, 503, 504]
/** Then the line is looked at: a host that swallows every request fails none of them for a minute. */
export const PATIENCE_MS = 1500

export const methodOf = ({ method }: RequestConfig) => method?.toUpperCase() ?? 'GET'
export const isRead = (config: RequestConfig) => READS.includes(methodOf(config))

/** An absolute address has no other base, and says nothing of the active one. */
export const isAbsolute = (url: string) => /^https?:\/\//.test(url)

const triedBases = ({ custom }: RequestConfig, base: string) => [...(custom?.runtimeDomainTriedUrls ?? []), base]

const waitingReads = new Set<{ tried: string[]; giveUp(): void }>()

/** A base that answers is worth more than one that may never: whoever waits on another, and has yet to try it, moves. */
function gatherReads(answering: string) {
  for (const { tried, giveUp } of waitingReads) if (!tried.includes(answering)) giveUp()
}

const findHealthyBase = () => void probeApiBases().then(gatherReads)

/** Minds the line while a request waits on it. The signal gives a read up, for `failOver` to repeat. */
export function watchLine(config: RequestConfig, base: string) {
  const move = new AbortController()
  const read = { tried: triedBases(config, base), giveUp: () => move.abort() }
  const doubt = isAbsolute(config.url) ? undefined : setTimeout(findHealthyBase, PATIENCE_MS)
  if (!isAbsolute(config.url) && isRead(config)) waitingReads.add(read)
  return {
    signal: move.signal,
    end() {
      clearTimeout(doubt)
      waitingReads.delete(read)
    },
  }
}

/** A request has been answered. */
export function trustLine({ url }: RequestConfig, base: string) {
  if (!isAbsolute(url) && base === getActiveApiBase()) gatherReads(base)
}

/**
 * The request to repeat on another API base, which becomes the active one unless the app has moved already. Only reads
 * are repeated: a write that got no answer may have been carried out, so it only spares the next call the dead base.
 */
export function failOver(config: RequestConfig, base: string, { status }: Failure): RequestConfig | undefined {
  if (isAbsolute(config.url) || !LINE_IS_DOWN.includes(status)) return undefined
  if (!isRead(config)) {
    findHealthyBase()
    return undefined
  }
  const tried = triedBases(config, base)
  const active = getActiveApiBase()
  const next = tried.includes(active) ? nextApiBaseCandidate(apiBaseCandidates(), base, tried) : active
  if (!next) return undefined
  setActiveApiBase(next)
  return { ...config, custom: { ...config.custom, runtimeDomainTriedUrls: tried, showLoading: false } }
}
