import type { Id } from '@/tamsel/request'
import { type NumberRules, requestNumbers } from '@/tamsel/request/request-numbers'

export interface OnlyOnceRules<Write, RequestNo extends Id, Result> extends NumberRules<Write, RequestNo> {
  /**
   * Whether a result ends the write; by default everything but `false` does. With `isSuccess` a refusal keeps the
   * number too. A call that throws always keeps it.
   */
  isFinal?(result: Result): boolean
}

/**
 * A write that must not happen twice. Its request number stays while the write is the same and has had no final answer,
 * so the backend recognises the retry of one whose answer was lost. The button around it is `useAction`'s.
 *
 *     const exchange = useOnlyOnce((amount: string, no: string) => exchangeTokens(amount, no), { newNumber })
 *     const answer = await exchange.send('12.5')
 *
 * `send(pending().write)` repeats the open write, after a restart too when it has a `storageKey`. Such a write is
 * stored before it goes out; when that fails, `send` rejects with an `UnsavedWriteError`.
 */
export function useOnlyOnce<Write, RequestNo extends Id, Result>(
  call: (write: Write, requestNo: RequestNo) => Promise<Result>,
  { isFinal = result => result !== false, ...rules }: NoInfer<OnlyOnceRules<Write, RequestNo, Result>>,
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

/** For writes that are open side by side, one for each subject: `activations(facilityCode).send(facilityCode)`. */
export function eachOf<Subject, Once>(create: (subject: Subject) => Once) {
  const made = new Map<Subject, Once>()
  return (subject: Subject) => {
    const once = made.get(subject) ?? create(subject)
    made.set(subject, once)
    return once
  }
}
