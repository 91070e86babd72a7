import { hideToast } from '@/kit/messages'
import { type Answer, succeeds } from '@/tamsel/request'

/**
 * Whether a write was carried out, now or earlier. A lost answer doesn't tell, and a second try is refused once the
 * first has worked, so after any failure `wasDone` looks at what the write changes:
 *
 *     if (await isCarriedOut(cancelAfterSale(id), async () => (await dataOf(getAfterSale(id)))?.status === WITHDRAWN))
 */
export async function isCarriedOut(write: Promise<Answer>, wasDone: () => Promise<boolean>) {
  if (await succeeds(write)) return true
  const isDone = await wasDone()
  // The request layer has called it a failure.
  if (isDone) hideToast()
  return isDone
}
