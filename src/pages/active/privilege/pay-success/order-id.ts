import { peekStorage } from '@/kit/storage'
import { getOrder as getPayOrder } from '@/tamsel/api/pay/order'
import { fieldsOf } from '@/tamsel/helper/record'
import { firstPresentText, textOf } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'
import { LATEST_ORDER_KEY, payOrderKey } from '../storage'

export type ResultQuery = Partial<Record<'payOrderId' | 'id' | 'rightsOrderId' | 'orderId' | 'type' | 'detail', string>>

/** The order behind a payment; the empty text when nothing names one. */
export async function resolveRightsOrderId(query: ResultQuery) {
  const named = query.rightsOrderId || query.orderId || ''
  const payOrderId = query.payOrderId || query.id
  if (named || !payOrderId) return named

  const stored = textOf(peekStorage<Id>(payOrderKey(payOrderId)))
  if (stored) return stored

  const answer = await getPayOrder({ id: payOrderId, sync: true })
  // The latest order may be another one, with another secret: a lost line is a reason to ask again, not to guess.
  if (!answer) throw new Error('')
  const { merchantOrderId, merchantOrderNo, orderId } = fieldsOf(answer.data)
  return firstPresentText(merchantOrderId, merchantOrderNo, orderId, peekStorage(LATEST_ORDER_KEY))
}
