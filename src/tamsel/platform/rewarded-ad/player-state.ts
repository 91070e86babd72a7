// What the host's player reports while a video runs. It only moves the button's label; it decides no reward.
import { defineEvent } from '@/kit/events'
import { onHostEvent } from '@/kit/host'
import { isRecord } from '@/tamsel/helper/record'
import { clipText } from '@/tamsel/helper/text'
import { grantedAmount, isRewardState } from './outcome'

/**
 * These three fields go to the host with the show request and are compared with each event that
 * comes back.
 */
export interface RewardedShowRequest {
  requestId: string
  placementCode: string
  sceneCode: string
}

export type RewardedAdState = 'loaded' | 'shown' | 'verifying' | 'completed' | 'skipped' | 'failed'

export interface RewardedAdStateEvent extends RewardedShowRequest {
  state: RewardedAdState
  code: string
  message: string
  adStatus: string
  rewardStatus: string
  serverConfirmed: boolean
  rewarded: boolean
  actualRewardAmount: number
}

const ENDS = ['completed', 'skipped', 'failed'] as const

/**
 * The states that may follow each one. An end can come at any time, even first, but 'verifying'
 * only after 'shown'; the empty lists make an end final.
 */
const NEXT_STATES: Record<RewardedAdState | '', readonly RewardedAdState[]> = {
  '': ['loaded', 'shown', ...ENDS],
  loaded: ['shown', ...ENDS],
  shown: ['verifying', ...ENDS],
  verifying: ENDS,
  completed: [],
  skipped: [],
  failed: [],
}

const isAbout = (request: RewardedShowRequest, payload: Record<string, unknown>) =>
  clipText(payload.requestId, 80) === request.requestId &&
  clipText(payload.placementCode, 64) === request.placementCode &&
  clipText(payload.sceneCode, 64) === request.sceneCode

function readDetails(state: RewardedAdState, payload: Record<string, unknown>) {
  const rewardStatus = clipText(payload.rewardStatus, 40)
  const serverConfirmed = payload.serverConfirmed === true
  // All four conditions must hold, so a 'completed' event without server confirmation shows no
  // reward and an amount of 0.
  const rewarded = state === 'completed' && serverConfirmed && payload.rewarded === true && isRewardState(rewardStatus)
  return {
    code: clipText(payload.code, 40),
    message: clipText(payload.message, 200),
    adStatus: clipText(payload.adStatus, 40),
    rewardStatus,
    serverConfirmed,
    rewarded,
    actualRewardAmount: rewarded ? grantedAmount(rewardStatus, payload.actualRewardAmount) : 0,
  }
}

/** Passes on the events of one video, and only forwards: a late or repeated state is refused. */
export function createRewardedStateTracker(
  request: RewardedShowRequest,
  onState?: (event: RewardedAdStateEvent) => void,
) {
  let current: RewardedAdState | '' = ''

  function accept(payload: Record<string, unknown>) {
    // Unknown text matches no successor, so it is refused just like a state that comes too early
    // or too late.
    const state = NEXT_STATES[current].find(next => next === clipText(payload.state, 20))
    if (!state || !isAbout(request, payload)) return false
    // Moved on before the callback runs, so that an event arriving from within it is judged
    // against the new state. A refused event leaves the state untouched.
    current = state
    onState?.({ ...request, state, ...readDetails(state, payload) })
    return true
  }

  return { accept, getState: () => current }
}

const STATE_EVENT = 'ad.rewarded.state'
const stateReported = defineEvent<Record<string, unknown>>(STATE_EVENT)
let stopListening: (() => void) | undefined

/** One receiver serves every run, for as long as the app lives. */
export function ensureRewardedStateListener() {
  // The stored stop function doubles as the mark that the receiver is registered, so repeated
  // calls add no second one. Payloads that are not records are dropped here.
  stopListening ??= onHostEvent(STATE_EVENT, payload => isRecord(payload) && stateReported.emit(payload))
}

/**
 * A listener hears the events of all videos and has to pick out its own, as the tracker does. The
 * returned function ends only this subscription; the host receiver stays.
 */
export function subscribeRewardedAdState(listener: (payload: Record<string, unknown>) => void) {
  ensureRewardedStateListener()
  return stateReported.on(listener)
}
