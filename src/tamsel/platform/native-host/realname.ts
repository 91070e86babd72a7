import { getDeviceInfo } from '@/kit/device'
import { within } from '@/tamsel/helper/async'
import { textOf } from '@/tamsel/helper/text'
import { sendHostEvent } from './call'
import { BRIDGE_TIMEOUT, BRIDGE_UNAVAILABLE, NativeBridgeError, REALNAME_TIMEOUT_TEXT } from './errors'
import { invokeHostBridge, REALNAME_EVENTS } from './invoke'
import type { HostResult } from './result'

const REALNAME_REQUEST_ID_PATTERN = /^[A-Za-z0-9_-]{12,64}$/
const LATE = Symbol('late')

const inFlight = new Map<string, Promise<HostResult>>()

/** iOS has no bridge to turn to, so there the event gets all the time that a face check may take. */
function resolveRealnameTimeout(event: string) {
  if (getDeviceInfo().osName !== 'ios') return 2000
  return event === 'realname.verify' ? 600_000 : 30_000
}

export function checkNativeResult(answer: HostResult) {
  if (answer.success === true) return answer
  if (answer.success !== false) throw new NativeBridgeError('NATIVE_RESULT_INVALID', '认证组件返回异常，请重试')
  throw new NativeBridgeError(textOf(answer.code), textOf(answer.message) || '认证组件处理失败，请重试')
}

const wantsBridge = (answer: HostResult) => answer.success === false && answer.code === 'DIRECT_REQUIRED'

async function askHost(event: string, body: object) {
  const first = await within(resolveRealnameTimeout(event), sendHostEvent(event, body), LATE)
  const answer = first && first !== LATE && !wantsBridge(first) ? first : await invokeHostBridge(event, body)
  if (answer) return checkNativeResult(answer)
  throw first === LATE
    ? new NativeBridgeError(BRIDGE_TIMEOUT, REALNAME_TIMEOUT_TEXT)
    : new NativeBridgeError(BRIDGE_UNAVAILABLE, '原生认证不可用，请更新 App')
}

/** Resolves the host's successful answer or rejects with a `NativeBridgeError`. The same event and id share one call. */
export async function callRealnameEvent(event: string, payload: Record<string, unknown> = {}) {
  if (!REALNAME_EVENTS.includes(event)) throw new NativeBridgeError('NATIVE_EVENT_NOT_ALLOWED', '不支持的原生认证事件')
  const requestId = textOf(payload.requestId)
  if (!REALNAME_REQUEST_ID_PATTERN.test(requestId))
    throw new NativeBridgeError('INVALID_REQUEST', '认证请求无效，请重试')

  const key = `${event}:${requestId}`
  const call = inFlight.get(key) ?? askHost(event, { ...payload, requestId }).finally(() => inFlight.delete(key))
  inFlight.set(key, call)
  return call
}
