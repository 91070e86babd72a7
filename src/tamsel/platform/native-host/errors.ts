import { isRecord } from '@/tamsel/helper/record'

export const NATIVE_ERROR_CODE_PATTERN = /^[A-Z][A-Z0-9_]{1,63}$/

export const BRIDGE_UNAVAILABLE = 'NATIVE_BRIDGE_UNAVAILABLE'
export const BRIDGE_TIMEOUT = 'NATIVE_BRIDGE_TIMEOUT'
export const REALNAME_TIMEOUT_TEXT = '认证组件响应超时，请重试'

/** A failed real-name call. Its message is meant for the user. */
export class NativeBridgeError extends Error {
  override readonly name = 'NativeBridgeError'
  readonly nativeBridge = true
  readonly code: string

  constructor(code: string, message: string) {
    super(message)
    this.code = NATIVE_ERROR_CODE_PATTERN.test(code) ? code : 'NATIVE_REQUEST_FAILED'
  }
}

/** The host cannot do this at all: a caller that has another way takes it. */
export const bridgeUnavailableError = (message: string) =>
  Object.assign(new Error(message), { code: BRIDGE_UNAVAILABLE })

export const isBridgeUnavailable = (error: unknown) => isRecord(error) && error.code === BRIDGE_UNAVAILABLE
