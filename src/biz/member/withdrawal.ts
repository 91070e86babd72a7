import { hideToast, showModal } from '@/kit/messages'
import { type Answer, isRefusalCode, isSuccess } from '@/tamsel/request'

const UNKNOWN_OUTCOME = {
  title: '未收到提现结果',
  content: '提现申请可能已经提交。请先查看提现记录，以免重复提现。',
  confirmText: '查看记录',
  showCancel: false,
}

/**
 * How a withdrawal has ended. It carries no request number, so after a lost answer only the records can tell whether
 * another try would pay out twice. "unknown" comes once the member has been told so: empty the amount and show them,
 * also to a member who has left the page meanwhile.
 */
export async function withdrawalOutcome(filing: Promise<Answer>, onUnsent?: (error: unknown) => void) {
  // A call that wants a login has not been carried out.
  const answer = await filing.catch(error => void onUnsent?.(error))
  if (answer === undefined) return 'refused'
  if (answer && answer.code !== 0 && isRefusalCode(answer.code)) return 'refused'
  if (isSuccess(answer)) return 'filed'
  // The request layer has called it a failure, which it may not be.
  hideToast()
  await showModal(UNKNOWN_OUTCOME)
  return 'unknown'
}
