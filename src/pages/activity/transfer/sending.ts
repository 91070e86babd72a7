// A transfer's key is stored until it succeeds, and with the key whether the backend has said no.
import { type ComputeTransfer, transferCompute } from '@/tamsel/api/energy/asset'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { answerOf, failureOf, isSuccess, Refusal } from '@/tamsel/request'
import { sessionKeeper } from '@/tamsel/request/keeper'
import { requestNumbers } from '@/tamsel/request/request-numbers'

const keyOf = ({ receiverUserId, amount }: ComputeTransfer) =>
  requestNumbers<{ wasRefused: boolean } | undefined, string>(
    persistentKey(`compute-transfer:${receiverUserId}:${amount}`),
  )

/** It went out, perhaps before a restart, and the backend may or may not have carried it out. Reactive. */
export const isUnanswered = (transfer: ComputeTransfer) => keyOf(transfer).pending()?.write?.wasRefused === false

/**
 * Resolves whether it was carried out; rejects, with nothing sent, when the key cannot be stored.
 * An answer that arrives under another member counts as none: the transfer stays open for its sender.
 */
export async function sendTransfer(transfer: ComputeTransfer) {
  const sender = sessionKeeper().memberId()
  const key = keyOf(transfer)
  const { requestNo, close } = key.take({ wasRefused: false })
  const answer = await answerOf(transferCompute({ ...transfer, idempotencyKey: requestNo }))
  if (sessionKeeper().memberId() !== sender) return false
  if (isSuccess(answer)) close()
  else if (failureOf(answer) instanceof Refusal && key.pending()) key.take({ wasRefused: true })
  return isSuccess(answer)
}
