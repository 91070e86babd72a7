import { getPersonalQrAudit, submitPersonalQrProof } from '@/tamsel/api/pay/order'
import { answerOf, type Id, isSuccess, type RequestCustom } from '@/tamsel/request'
import { personalQrProofUrl } from './review'

/**
 * Hands in the screenshot of a transfer, and leaves it to the caller to tell of a failure. Where the answer was lost, or
 * the screenshot has been approved since, it answers the review that holds it.
 */
export async function submitProof(payOrderId: Id, paymentProofUrl: string, options?: Partial<RequestCustom>) {
  const answer = await answerOf(
    submitPersonalQrProof({ payOrderId, paymentProofUrl }, { ...options, showError: false }),
  )
  if (isSuccess(answer)) return answer
  const review = await answerOf(getPersonalQrAudit(payOrderId))
  return personalQrProofUrl(review) === paymentProofUrl ? review : answer
}
