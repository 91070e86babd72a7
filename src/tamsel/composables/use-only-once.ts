import type { Id } from '@/tamsel/request'
import { type NumberRules, requestNumbers } from '@/tamsel/request/request-numbers'

export interface OnlyOnceRules<Write, RequestNo extends Id, Result> extends NumberRules<Write, RequestNo> {
  /**
   * Whether a result ends the write: `isSettled` for an envelope, or `isSuccess` when a refusal keeps the number too.
   * A call that throws always keeps it.
   */
  isFinal(result: Result): boolean
}

/**
 * A write that must not happen twice. Its request number stays while the write is the same and has had no final answer,
 * so the backend recognises the retry of one whose answer was lost, be it the member's or the request layer's own
 * (`NUMBERED`). The button around it is `useAction`'s. For a write that is all in its key, and leaves a record to look
 * for, there is `sendOnce`.
 *
 *     const submission = useOnlyOnce((code: string, no: string) => submitCode(code, no), { newNumber, isFinal: isSettled })
 *     const answer = await submission.send('123456')
 *
 * `send(pending().write)` repeats the open write, after a restart too when it has a `storageKey`. Such a write is
 * stored before it goes out; when that fails, `send` rejects with an `UnsavedWriteError`.
 */
export function useOnlyOnce<Write, RequestNo extends Id, Result>(
  call: (write: Write, requestNo: RequestNo) => Promise<Result>,
  { isFinal, ...rules }: NoInfer<OnlyOnceRules<Write, RequestNo, Result>>,
) {
  const { take, pending, renew } = requestNumbers(rules)

  async function send(write: Write) {
    const { requestNo, close } = take(write)
    const result = await call(write, requestNo)
    if (isFinal(result)) close()
    return result
  }

  return { send, pending, renew }
}
