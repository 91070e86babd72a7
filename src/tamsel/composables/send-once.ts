import { showModal } from '@/kit/messages'
import { currentPage } from '@/kit/pages'
import { within } from '@/tamsel/helper/async'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import { type Answer, answerOf, type Id, isSettled, isSuccess, quietly } from '@/tamsel/request'
import { sessionKeeper } from '@/tamsel/request/keeper'
import { type NumberRules, requestNumbers } from '@/tamsel/request/request-numbers'

/** What is stored beside the number; earlier versions stored other things there. */
interface Attempt {
  /** A refused write keeps its number, but leaves no doubt. */
  wasRefused: boolean
}

type OnceKey<RequestNo extends Id> = NumberRules<Attempt | undefined, RequestNo>

interface OnceWrite<RequestNo extends Id, Data> {
  /** Names the write to the member when they are asked about it: "传输 200 算力". */
  title: string
  /** The write is all in its key. */
  key: OnceKey<RequestNo>
  /** An operation that is `NUMBERED`. */
  send(requestNo: RequestNo): Promise<Answer<Data>>
  /** Reads what such a write changes, like the ids of its latest records. Nobody hears of it. */
  look(): Promise<unknown>
}

/** What `sendOnce` resolves. */
type Outcome<Data> = Answer<Data> | null | undefined

const WAS_DONE = '上次操作已成功，确定要再操作一次吗？'
const MAY_BE_DONE = '上次操作可能已成功，确定要再操作一次吗？'
const LOOK_MS = 5000

/** The write went out, perhaps before a restart, and may or may not have been carried out. Reactive. */
export const isUnanswered = (key: OnceKey<Id>) => requestNumbers(key).pending()?.write?.wasRefused === false

/** Carried out, now or earlier: the form can close, and what the page shows is out of date. */
export const isOver = (outcome: Outcome<unknown>) => outcome === null || isSuccess(outcome)

/**
 * A write that must not happen twice: it keeps its number until it has been carried out, over restarts too. The request
 * layer sends it until it has an answer. When none comes, the member's next tap on the same write sends it once more,
 * and only what stood just before and after tells whether that tap has done anything. If not, the write may have been
 * done before, and the member is asked whether they want another.
 *
 *     const answer = await sendOnce({
 *       title: `进货 ${quantity} 张`,
 *       key: persistentKey(`restock:${specId}:${quantity}`),
 *       send: requestNo => restock({ requestNo, specId, quantity }),
 *       look: async () => idsOf(await unwrap(getRestocks({ specId }))),
 *     })
 *
 * Resolves `null` when they don't, and nothing when there is nothing to say: the member is no longer the same one, or
 * has read that the number could not be stored.
 */
export async function sendOnce<RequestNo extends Id, Data>(write: OnceWrite<RequestNo, Data>): Promise<Outcome<Data>> {
  const { title, key, send } = write
  const numbers = requestNumbers(key)
  const page = currentPage()
  const sender = sessionKeeper().memberId()
  const isSender = () => sessionKeeper().memberId() === sender

  /** Nothing when it cannot be read. */
  const look = () =>
    within(LOOK_MS, quietly(write.look).then(JSON.stringify), undefined).catch(
      error => void console.warn('[SendOnce] The records could not be read', error),
    )

  const former = numbers.pending()?.write
  const isRetry = former?.wasRefused === false
  const before = isRetry ? await look() : undefined
  if (!isSender()) return undefined

  let number: ReturnType<typeof numbers.take>
  try {
    number = numbers.take({ wasRefused: false })
  } catch (error) {
    toast(errorText(error, '操作失败，请重试'))
    return undefined
  }
  const answer = await answerOf(send(number.requestNo))
  const after = isRetry && isSuccess(answer) ? await look() : undefined
  const isDone = isSuccess(answer) && (!isRetry || (!!before && !!after && before !== after))
  if (isDone) number.close()
  if (!isSender()) return undefined
  if (isDone || !isSettled(answer)) return answer

  if (!isRetry) {
    // The backend may be refusing the number itself, so it does not outlive a second refusal.
    if (former) number.close()
    else numbers.take({ wasRefused: true })
    return answer
  }
  if (currentPage() !== page) return null
  const { confirm } = await showModal({ title, content: isSuccess(answer) ? WAS_DONE : MAY_BE_DONE })
  if (!isSender()) return undefined
  // What was refused may still be under way. Without a wish for another one it keeps its number.
  if (confirm || isSuccess(answer)) number.close()
  return confirm ? sendOnce(write) : null
}
