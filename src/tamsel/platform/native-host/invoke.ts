// Host events sent through the Android bridge. A long-running one is answered "ACCEPTED", and its result is polled.
import { sleep } from '@/tamsel/helper/async'
import { isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { askBridge, callDirectBridge, waitForBridge } from './bridge'
import { BRIDGE_TIMEOUT, BRIDGE_UNAVAILABLE, REALNAME_TIMEOUT_TEXT } from './errors'
import { type HostResult, normalizeHostResult } from './result'

export const REALNAME_EVENTS = ['realname.metaInfo', 'realname.verify']
const REWARDED_SHOW = 'ad.rewarded.show'

const POLL_MS = 250
const REWARDED_POLL_LIMIT = 480

const realnamePollLimit = (event: string) => (event === 'realname.verify' ? 2400 : 120)

async function pollRewarded(requestId: string): Promise<HostResult | null> {
  const failure = (code: string, message: string) => ({ ok: false, rewarded: false, code, message, requestId })
  try {
    for (let polls = 0; polls < REWARDED_POLL_LIMIT; polls++) {
      if (polls) await sleep(POLL_MS)
      const state = askBridge('poll', requestId)
      if (state?.ready === true) return normalizeHostResult(state.result)
      if (state?.found === false) return failure('BRIDGE_UNAVAILABLE', '原生广告回调通道不可用，请更新 App')
    }
    return failure('TIMEOUT', '广告结果等待超时，请稍后重试')
  } catch (error) {
    console.error('[MrwDirectBridge] rewarded result poll failed', error)
    return null
  }
}

async function pollRealname(event: string, requestId: string): Promise<HostResult | null> {
  for (let polls = 0; polls < realnamePollLimit(event); polls++) {
    if (polls) await sleep(POLL_MS)
    const state = await callDirectBridge('pollRealname', event, requestId)
    if (state?.found !== true) return { success: false, code: BRIDGE_UNAVAILABLE, message: '原生认证结果通道不可用' }
    if (state.ready === true) return normalizeHostResult(state.result)
  }
  return { success: false, code: BRIDGE_TIMEOUT, message: REALNAME_TIMEOUT_TEXT }
}

/** The event's final answer, or null. It never rejects. */
export async function invokeHostBridge(event: string, payload: object = {}) {
  if (!(await waitForBridge())) return null
  const isRealname = REALNAME_EVENTS.includes(event)
  try {
    const answer = askBridge('invoke', event, JSON.stringify(payload))
    const requestId = isRecord(payload) ? textOf(payload.requestId) : ''
    if (answer?.code !== 'ACCEPTED' || !requestId) return answer
    if (event === REWARDED_SHOW) return await pollRewarded(requestId)
    return isRealname ? await pollRealname(event, requestId) : answer
  } catch (error) {
    // An error of a real-name call may quote the member's identity.
    if (!isRealname) console.error(`[MrwDirectBridge] ${event} failed`, error)
    return null
  }
}
