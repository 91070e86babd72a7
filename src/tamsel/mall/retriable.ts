import { hideToast } from '@/kit/messages'
import { type Answer, answerOf, type Id, isSettled, isSuccess } from '@/tamsel/request'

/**
 * A write without a request number, which its member may send again. It resolves whether it has been carried out:
 *
 *     const fileParcel = retriable(
 *       (id, parcel: Parcel) => deliveryAfterSale({ id, ...parcel }),
 *       id => hasReached(id, RETURN_FILED_STATUSES),
 *     )
 *     if (await fileParcel(id, { logisticsId, logisticsNo })) toast('填写退货成功')
 *
 * A lost answer doesn't tell, and once the first try has worked, the next one is refused. `wasDone` then looks at the
 * record. That shows that a parcel was filed, but not which one, so it counts only while it can be no other.
 */
export function retriable<Content extends unknown[]>(
  write: (id: Id, ...content: Content) => Promise<Answer>,
  wasDone: (id: Id) => Promise<boolean>,
) {
  /** By record, what went out for it without an answer; null once it may show something else. */
  const unanswered: Record<Id, string | null> = {}

  return async (id: Id, ...content: Content) => {
    const sent = JSON.stringify(content)
    const answer = await answerOf(write(id, ...content))
    const { [id]: former = sent } = unanswered
    if (!isSettled(answer)) unanswered[id] = former === sent ? sent : null
    if (!isSuccess(answer)) {
      if (unanswered[id] !== sent || !(await wasDone(id))) return false
      // The request layer has called it a failure.
      hideToast()
    }
    unanswered[id] = null
    return true
  }
}
