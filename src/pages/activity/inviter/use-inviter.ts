/*
 * Joins the inviter's status, the lookup of a keyword and the binding itself into one reactive
 * object for the page. Opening the entry loads the status, then shows either the bound inviter's
 * card or the dialog. In the dialog a tap goes through bindInviter, which looks the keyword up
 * while there is no candidate and confirms once there is an eligible one. The preview and the
 * request number are renewed together, and code that has awaited an answer asks its visit check
 * before it touches the screen.
 */
import { reactive, ref, shallowRef, watch } from 'vue'
import { whileLoading } from '@/kit/messages'
import { BINDING_REFUSAL, previewUpdateParent } from '@/tamsel/api/member/user'
import { useAction } from '@/tamsel/composables/use-action'
import { useOnlyOnce } from '@/tamsel/composables/use-only-once'
import { useVisit } from '@/tamsel/composables/use-visit'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import { type Answer, answerOf, type Id, isSettled, isSuccess, messageOf } from '@/tamsel/request'
import type { MemberCard } from '../team/member-card'
import { isValidKeyword, NO_PREVIEW, newBindingNumber, objectionOf, readPreview, submitInviterChange } from './binding'
import { fetchInviterCard } from './inviter-card'
import { explainRateLimit, useInviterStatus } from './use-inviter-status'

const { REQUEST_CONFLICT, WINDOW_OVER, NOT_ELIGIBLE, ALREADY_BOUND } = BINDING_REFUSAL
/** After these the status on screen may be out of date. */
const OUTDATING_REFUSALS: unknown[] = [WINDOW_OVER, NOT_ELIGIBLE, ALREADY_BOUND]
const FAILED = '邀请人绑定失败'

/** The entry "查看邀请人": the bound inviter's card, or the dialog in which a new member chooses one. */
export function useInviter() {
  const status = useInviterStatus()
  const isDialogOpen = ref(false)
  const card = shallowRef<MemberCard>()
  const keyword = ref('')
  const preview = shallowRef(NO_PREVIEW)

  // Clears what belongs to one member. A check taken from visit() earlier then fails, so a late
  // answer cannot fill these fields again.
  const visit = useVisit(() => {
    status.forget()
    clearPreview()
    isDialogOpen.value = false
    card.value = undefined
  })

  // The number goes with the preview, not with an answer: every retry of one binding carries the same.
  const binding = useOnlyOnce((userId: Id, requestId: string) => submitInviterChange(userId, requestId, visit()), {
    newNumber: newBindingNumber,
    isFinal: () => false,
  })

  function clearPreview() {
    preview.value = NO_PREVIEW
    binding.renew()
  }

  async function showEntry(isHere: () => boolean) {
    await status.load()
    // Asked again, since the status just loaded may have hidden an entry that was visible when it
    // was tapped.
    if (!status.isEntryVisible.value) return
    // Needed besides the watcher on keyword, which does not run when the field is empty already.
    clearPreview()
    keyword.value = ''
    isDialogOpen.value = !status.isBound.value
    if (isDialogOpen.value) return
    const inviter = await fetchInviterCard()
    if (isHere()) card.value = inviter
  }

  const { run: openInviterEntry, busy: isEntryBusy } = useAction(async () => {
    if (!status.isEntryVisible.value) return
    const isHere = visit()
    await whileLoading('查询中', () => showEntry(isHere)).catch(error => {
      if (isHere() && !explainRateLimit(error)) toast(errorText(error, '邀请人信息获取失败'))
    })
  })

  async function lookUp(asked: string) {
    const isHere = visit()
    const answer = await whileLoading('查询中', () => answerOf(previewUpdateParent(asked)))
    // An answer for a keyword that has been edited meanwhile would put the wrong candidate next to
    // the new text.
    if (!isHere() || asked !== keyword.value) return
    const found = isSuccess(answer) ? answer.data : undefined
    preview.value = found ? readPreview(found) : { ...NO_PREVIEW, tips: [messageOf(answer, '邀请人查询失败')] }
    // Compared with undefined and null rather than by truth, so that 0 seconds also reaches the
    // countdown and ends it.
    if (found?.remainingSeconds !== undefined && found.remainingSeconds !== null)
      status.startInviterCountdown(found.remainingSeconds)
    toast(preview.value.isEligible ? '已查询到邀请人，请核对后再次确认' : objectionOf(preview.value))
    // True marks the action as done for isDone, which keeps the second half of a double tap from
    // binding. A failed lookup gives false and may be tapped again at once.
    return preview.value.isEligible
  }

  async function explainRefusal(answer: Answer) {
    const code = answer ? answer.code : undefined
    // Only the number changes here. The candidate stays, so the next tap sends the same binding as
    // a new request.
    if (code === REQUEST_CONFLICT) binding.renew()
    if (code === NOT_ELIGIBLE) clearPreview()
    toast(messageOf(answer, FAILED))
    if (OUTDATING_REFUSALS.includes(code)) await status.reloadQuietly()
  }

  /** The backend may be refusing a number that it has carried out already. The status knows. */
  async function wasBoundBefore(answer: Answer) {
    // With no answer at all, or with a settled one, there is nothing to ask the status, and the
    // refusal is explained as it stands.
    if (!answer || isSettled(answer)) return false
    await status.reloadQuietly()
    return status.isBound.value
  }

  async function confirm(userId: Id) {
    const isHere = visit()
    const answer = await whileLoading('绑定中', () => binding.send(userId))
    if (!isHere()) return
    if (!isSuccess(answer) && !(await wasBoundBefore(answer))) return explainRefusal(answer)
    // A refusal that wasBoundBefore has overruled passes this test, because isSuccess is false for
    // it, and goes on to the success below.
    if (isSuccess(answer) && answer.data?.status !== 'SUCCESS') {
      toast(answer.data?.status === 'PROCESSING' ? '关系处理中，请稍后使用同一信息重试' : FAILED)
      // The dialog, candidate and number stay as they are, so another tap repeats the same
      // request.
      return void (await status.reloadQuietly())
    }
    isDialogOpen.value = false
    toast('邀请人绑定成功')
    // Loads the status afresh; as the member is bound now, this fetches the card instead of
    // opening the dialog.
    await openInviterEntry()
  }

  /** The first tap looks the keyword up; only a second one, on the same keyword, binds. */
  const { run: bindInviter, busy: isSubmitting } = useAction(
    async () => {
      const { candidate, isEligible } = preview.value
      if (!status.canBind.value) return toast('当前已不能修改邀请人')
      if (!isValidKeyword(keyword.value)) return toast('请输入正确的邀请码或用户UID')
      if (!candidate) return lookUp(keyword.value)
      return isEligible ? confirm(candidate.userId) : toast(objectionOf(preview.value))
    },
    { isDone: Boolean },
  )

  // Synchronous, because a batched watcher would miss 10001 edited to 1000 and back, and the old
  // candidate and number would survive the edit.
  watch(keyword, clearPreview, { flush: 'sync' })

  const { isEntryVisible, canBind, secondsLeft } = status
  const entry = { isEntryVisible, isEntryBusy, openInviterEntry, card, refresh: status.reloadQuietly }
  const dialog = { isDialogOpen, canBind, secondsLeft, keyword, preview, isSubmitting, bindInviter }
  // reactive unwraps the refs, so users read and write inviter.keyword without .value.
  return reactive({ ...entry, ...dialog })
}
