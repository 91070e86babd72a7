import { computed, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { whileLoading } from '@/kit/messages'
import { getPersonalQrAudit } from '@/tamsel/api/pay/order'
import { useTimer } from '@/tamsel/composables/use-timer'
import { latestOnly } from '@/tamsel/helper/async'
import { sameId } from '@/tamsel/helper/id'
import { textOf } from '@/tamsel/helper/text'
import { toast, toastSuccess } from '@/tamsel/helper/toast'
import { answerOf, type Id, isSettled, isSuccess, messageOf } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { recordIn } from './fields'
import { isPersonalQrProofEditable, normalizePersonalQrAudit } from './review'
import { submitProof } from './submit-proof'

/** What stands below the proof may be a ticket: it waits no longer than this for a slow answer. */
const PATIENCE_MS = 2000

/** When the latest proof of each pay order was begun. An earlier one, whose page was left, may arrive after it. */
const latestBegun = new Map<string, number>()

/**
 * An order's payment proof, for `<PersonalQrProofCard :audit="proof.audit" @replace="proof.replace" />`. The page calls
 * `read` whenever its order has loaded; `onReplaced` is for loading that order again, and `onFailed`
 * for a page that keeps the toast's words on screen.
 */
export function usePaymentProof(onReplaced?: () => unknown, onFailed?: (message: string) => unknown) {
  const user = useUserStore()
  const audit = shallowRef(normalizePersonalQrAudit())
  const isSubmitted = computed(() => audit.value.status !== 'NOT_SUBMITTED')
  /** Whether it has turned out if there is a proof: until then, what stands below it may still be pushed down. */
  const isKnown = ref(false)
  const reads = latestOnly()
  const patience = useTimer()
  let shownId: Id | null | undefined
  /** The settled state for which the review has been read. */
  let settledAs: string | undefined

  /**
   * Without a pay order there is no proof to show. A review that cannot be read stays as it was last known. A page that
   * looks at its order again and again passes the `state` of one whose review has ended: it is then read once for each.
   */
  async function read(payOrderId: Id | null | undefined, state?: string) {
    if (state && state === settledAs && sameId(payOrderId, shownId)) return
    settledAs = undefined
    const isLatest = reads.begin()
    if (!sameId(payOrderId, shownId)) audit.value = normalizePersonalQrAudit()
    shownId = payOrderId
    patience.after(PATIENCE_MS, () => (isKnown.value = true))
    const answer = payOrderId ? await answerOf(getPersonalQrAudit(payOrderId)) : undefined
    if (!isLatest()) return
    isKnown.value = true
    if (payOrderId && !(answer && isSettled(answer))) return
    audit.value = normalizePersonalQrAudit(answer)
    settledAs = state
  }

  /** Resolves why the proof was not taken, if it was not. */
  async function submit(payOrderId: Id, paymentProofUrl: string) {
    const answer = await submitProof(payOrderId, paymentProofUrl, { showLoading: false })
    if (!isSuccess(answer)) {
      const message = messageOf(answer, textOf(recordIn(answer).message) || '提交失败，请稍后重试')
      onFailed?.(message)
      return message
    }

    if (sameId(payOrderId, shownId)) {
      // A read that began earlier would bring the old picture back.
      reads.cancel()
      audit.value = normalizePersonalQrAudit(answer)
      await Promise.allSettled([isSubmitted.value || read(payOrderId), onReplaced?.()])
    }
    return undefined
  }

  /** The picture is for the order that shows when its upload begins, and for nobody but its member. */
  async function replace(upload: Promise<string | undefined>) {
    const [payOrderId, sender, begunAt] = [shownId, user.memberId, performance.now()]
    const paymentProofUrl = await upload.catch(() => undefined)
    // Right after a login it may not be known yet who they are.
    const isSender = !sender || sameId(sender, user.memberId)
    if (!paymentProofUrl || !payOrderId || !isSender) return
    if (begunAt < (latestBegun.get(String(payOrderId)) ?? 0)) return
    latestBegun.set(String(payOrderId), begunAt)
    const isShown = sameId(payOrderId, shownId)
    if (isShown && !isPersonalQrProofEditable(audit.value)) return toast('当前状态不可修改截图')
    const send = () => submit(payOrderId, paymentProofUrl)
    const fault = await (isShown ? whileLoading('提交中', send) : send())
    if (fault) toast(fault)
    else toastSuccess('已重新提交，等待审核')
  }

  onScopeDispose(() => {
    reads.cancel()
    shownId = undefined
  })

  return reactive({ audit, isSubmitted, isKnown, read, replace })
}
