import { showModal } from '@/kit/messages'
import { currentPage } from '@/kit/pages'
import { within } from '@/tamsel/helper/async'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import { type Answer, answerOf, type Id, isSettled, isSuccess, messageOf } from '@/tamsel/request'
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
  /** Reads what such a write changes, like the ids of its latest records. */
  look(): Promise<unknown>
}

/** What `sendOnce` resolves. */
type Outcome<Data> = Answer<Data | null> | null | undefined

const DONE = { code: 0, msg: '', data: null }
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
 * and what stood before and after tells whether that tap has done anything. If not, it was done before, and the member
 * is asked whether they want another. A refusal of a number that had gone out before is checked in the same way.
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

  /** Nothing when it cannot be read. Whoever is no longer signed in is asked to by the write itself. */
  async function look() {
    if (!sessionKeeper().isLogin() || !isSender()) return undefined
    const seen = write.look().then(JSON.stringify)
    return within(LOOK_MS, seen, undefined).catch(
      error => void console.warn('[SendOnce] The records could not be read', error),
    )
  }

  /** Whether anything has come of it since the first look, if that can be told. */
  async function hasMoved() {
    const [before, after] = [await looking, await look()]
    return before === undefined || after === undefined ? undefined : before !== after
  }

  async function askForAnother(content: string) {
    if (currentPage() !== page) return null
    const { confirm } = await showModal({ title, content })
    if (!isSender()) return undefined
    number.close()
    return confirm ? sendOnce(write) : null
  }

  const former = numbers.pending()?.write
  const isRetry = former?.wasRefused === false
  // Beside a first try it costs no time. A retry waits for it, or its own work might be seen as done before.
  const looking = look()
  if (isRetry) await looking
  if (!isSender()) return undefined

  let number: ReturnType<typeof numbers.take>
  try {
    number = numbers.take({ wasRefused: false })
  } catch (error) {
    toast(errorText(error, '操作失败，请重试'))
    return undefined
  }
  const answer = await answerOf(send(number.requestNo))
  const isInDoubt = answer !== false && !!answer.isInDoubt
  const isOpen = !isSettled(answer) && !isInDoubt
  const isDone = isOpen || !(isRetry || isInDoubt) ? isSuccess(answer) : await hasMoved()
  if (isDone) number.close()
  if (!isSender()) return undefined
  if (isOpen) return answer
  if (isDone) return isSuccess(answer) ? answer : DONE
  if (isRetry) return askForAnother(isSuccess(answer) ? WAS_DONE : MAY_BE_DONE)

  if (isInDoubt) toast(messageOf(answer, '操作失败，请重试'))
  if (isDone === undefined) return answer
  // The backend may be refusing the number itself, so it does not outlive a second refusal.
  if (former?.wasRefused) number.close()
  else numbers.take({ wasRefused: true })
  return answer
}
