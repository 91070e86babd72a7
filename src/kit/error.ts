/** A failed call of the phone layer. Callers read `errMsg`, which has the form "showActionSheet:fail cancel". */
export class KitError extends Error {
  override readonly name = 'KitError'
  readonly errMsg: string
  /** The part after "fail". */
  readonly reason: string

  constructor(call: string, reason: string, options?: ErrorOptions) {
    super(`${call}:fail ${reason}`, options)
    this.errMsg = this.message
    this.reason = reason
  }
}

/** True when the user backed out, which is nothing to report. */
export const isCancellation = (error: unknown) =>
  typeof error === 'object' && error !== null && 'errMsg' in error && /cancel/i.test(String(error.errMsg))
