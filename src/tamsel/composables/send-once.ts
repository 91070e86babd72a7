import { showModal } from '@/kit/messages'
import { errorText } from '@/tamsel/helper/error'
import { sameId } from '@/tamsel/helper/id'
import { toast } from '@/tamsel/helper/toast'
import { type Answer, answerOf, type Id, isSettled, isSuccess } from '@/tamsel/request'
import { sessionKeeper } from '@/tamsel/request/keeper'
import { type NumberRules, requestNumbers } from '@/tamsel/request/request-numbers'

/** What is stored beside the number; earlier versions stored other things there. */
interface Attempt {
  /** A refused write keeps its number, but leaves no doubt. */
  wasRefused: boolean
  /** What such writes had left behind before this one went out; absent when it could not be read. */
  recordsBefore?: Id[]
}

type OnceKey<RequestNo extends Id> = NumberRules<Attempt | undefined, RequestNo>

const AGAIN = { title: '提示', content: '上次操作已成功，确定要再操作一次吗？' }
const DONE = { code: 0, msg: '', data: null }

const hasNewRecord = (before: Id[] | undefined, now: Id[] | undefined) =>
  !!before && !!now?.some(id => !before.some(known => sameId(known, id)))

function lostAttempt(key: OnceKey<Id>) {
  const attempt = requestNumbers(key).pending()?.write
  return attempt?.wasRefused === false ? attempt : undefined
}

/** The write went out, perhaps before a restart, and may or may not have been carried out. Reactive. */
export const isUnanswered = (key: OnceKey<Id>) => lostAttempt(key) !== undefined

/** What `sendOnce` resolves. */
type Outcome<Data> = Answer<Data | null> | null | undefined

/** Carried out, now or earlier: the form can close, and what the page shows is out of date. */
export const isOver = (outcome: Outcome<unknown>) => outcome === null || isSuccess(outcome)

/**
 * A write that must not happen twice, and is all in its key: the same write repeats the same number until it has been
 * carried out. When no answer says so, the records do: `listRecords` gives the ids of those that such writes leave, and
 * a new one among them is a success like any other. If it shows only when the member makes the same write again, they
 * are asked whether they want a second.
 *
 *     const answer = await sendOnce(
 *       persistentKey(`restock:${specId}:${quantity}`),
 *       requestNo => restock({ requestNo, specId, quantity }),
 *       async () => idsOf(await unwrap(getRestocks({ specId, quantity }))),
 *     )
 *
 * Resolves `null` when they don't, and nothing when there is nothing to say: the member is no longer the same one, or
 * has read that the number could not be stored.
 */
export async function sendOnce<RequestNo extends Id, Data>(
  key: OnceKey<RequestNo>,
  call: (requestNo: RequestNo) => Promise<Answer<Data>>,
  listRecords: () => Promise<Id[]>,
): Promise<Outcome<Data>> {
  const numbers = requestNumbers(key)
  const sender = sessionKeeper().memberId()
  const isSender = () => sessionKeeper().memberId() === sender

  /** A visitor has none: the call itself asks them to sign in. */
  async function readRecords() {
    if (!sender) return undefined
    return listRecords().catch(error => void console.warn('[SendOnce] The records could not be read', error))
  }

  const lost = lostAttempt(key)
  const records = (await readRecords()) ?? lost?.recordsBefore
  if (!isSender()) return undefined
  if (hasNewRecord(lost?.recordsBefore, records)) {
    const { confirm } = await showModal(AGAIN)
    if (!isSender()) return undefined
    numbers.renew()
    if (!confirm) return null
  }

  let number: ReturnType<typeof numbers.take>
  try {
    number = numbers.take({ wasRefused: false, recordsBefore: records })
  } catch (error) {
    toast(errorText(error, '操作失败，请重试'))
    return undefined
  }
  const answer = await answerOf(call(number.requestNo))
  const isFound = !isSettled(answer) && !!records && hasNewRecord(records, await readRecords())
  if (!isSender()) return undefined
  if (isFound || isSuccess(answer)) number.close()
  else if (isSettled(answer)) numbers.take({ wasRefused: true })
  return isFound ? DONE : answer
}
