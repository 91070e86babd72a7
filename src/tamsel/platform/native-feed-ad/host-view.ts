// The view that the host draws over the page: showing it, hearing from it, and keeping it where its slot is.
import { onHostEvent } from '@/kit/host'
import type { AdPosition } from '@/tamsel/api/app/ad-placement'
import { randomText } from '@/tamsel/helper/id'
import { isRecord } from '@/tamsel/helper/record'
import { clipText } from '@/tamsel/helper/text'
import type { AdPlace } from '../ad-placement'
import { callHost } from '../native-host/call'
import { hasMoved, type NativeFeedGeometry } from './geometry'
import { type EnabledFeedPlacement, type FeedQuery, positionOf } from './placement'

const STATES = ['loaded', 'shown', 'closed', 'failed'] as const
const UUID = /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i

export interface NativeFeedShowRequest extends AdPlace {
  requestId: string
  viewId: string
  bindingToken: string
  placementCode: string
  position: AdPosition
  geometry: NativeFeedGeometry
}

export interface NativeFeedStateEvent extends Omit<NativeFeedShowRequest, 'bindingToken' | 'moduleAppId' | 'geometry'> {
  state: (typeof STATES)[number]
  configRevision: number
  code: string
  message: string
}

export interface FeedShowHandle {
  /** Moves the view there and lets it be seen; null hides it. The host hears only of changes. */
  place(geometry: NativeFeedGeometry | null): void
  destroy(): void
}

export function buildFeedShowRequest(
  { sceneCode, moduleAppId, pageRoute, position }: FeedQuery,
  { bindingToken, placementCode }: EnabledFeedPlacement,
  geometry: NativeFeedGeometry,
): NativeFeedShowRequest {
  const stamp = `${position.toLowerCase()}-${Date.now().toString(36)}-${randomText(8)}`
  const ids = { requestId: `feed-${stamp}`, viewId: `feed-view-${stamp}` }
  return { ...ids, bindingToken, placementCode, sceneCode, moduleAppId, pageRoute, position, geometry }
}

/** The host is stricter than the backend about the token and the route; the rest was checked on its way here. */
export const validateFeedShowRequest = (request: NativeFeedShowRequest) =>
  UUID.test(request.bindingToken) && /^\/[\w/-]{1,255}$/.test(request.pageRoute) ? request : null

function readStateEvent(payload: unknown, request: NativeFeedShowRequest): NativeFeedStateEvent | null {
  if (!isRecord(payload)) return null
  const { requestId, viewId, placementCode, sceneCode, pageRoute, position } = request
  const names = { requestId, viewId, placementCode, sceneCode }
  const isAboutThisView =
    Object.entries(names).every(([field, name]) => clipText(payload[field], 64) === name) &&
    clipText(payload.pageRoute, 256) === pageRoute &&
    positionOf(payload.position) === position
  const state = STATES.find(name => name === clipText(payload.state, 20).toLowerCase())
  const configRevision = Number(payload.configRevision)
  if (!isAboutThisView || !state || !Number.isSafeInteger(configRevision) || configRevision < 0) return null
  const [code, message] = [clipText(payload.code, 64), clipText(payload.message, 255)]
  return { state, ...names, pageRoute, position, configRevision, code, message }
}

export function subscribeFeedAdState(request: NativeFeedShowRequest, listener: (event: NativeFeedStateEvent) => void) {
  return onHostEvent('ad.nativeFeed.state', payload => {
    const event = readStateEvent(payload, request)
    if (event) listener(event)
  })
}

function createHandle({ requestId, viewId, geometry }: NativeFeedShowRequest, unsubscribe: () => void): FeedShowHandle {
  let lastSent = geometry
  let isVisible = true
  return {
    place(geometry) {
      if (geometry && hasMoved(lastSent, geometry)) {
        lastSent = geometry
        void callHost('updateNativeFeedGeometry', { requestId, viewId, geometry })
      }
      if (isVisible === (geometry !== null)) return
      isVisible = !isVisible
      void callHost('setNativeFeedVisibility', { requestId, viewId, visible: isVisible })
    },
    destroy() {
      unsubscribe()
      void callHost('destroyNativeFeed', { requestId, viewId })
    },
  }
}

/** Null when the host refuses. The listener may hear from the view before the host has answered. */
export async function showFeedAd(request: NativeFeedShowRequest, onState: (event: NativeFeedStateEvent) => void) {
  if (!validateFeedShowRequest(request)) return null
  const unsubscribe = subscribeFeedAdState(request, onState)
  const answer = await callHost('showNativeFeed', request)
  if (answer?.ok === true || answer?.success === true) return createHandle(request, unsubscribe)
  unsubscribe()
  return null
}
