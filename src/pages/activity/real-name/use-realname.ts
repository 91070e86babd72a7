/*
 * Drives the real-name form of a page. It loads the member's status, submits the form by one of
 * two methods, and confirms an Alipay run still pending when the page shows or the member becomes
 * known. Both ways go through `perform`, which lets one run at a time and hands a proven answer to
 * `completeRealname`. That emits REALNAME_VERIFIED, and the listener here clears the form, keeps
 * the result and reloads the status.
 */
import { computed, reactive, ref, watch } from 'vue'
import { onShow, onUnload } from '@/kit/pages'
import { getRealnameVerificationStatus, type RealnameVerification } from '@/tamsel/api/member/user'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { required, satisfying, useForm } from '@/tamsel/composables/use-form'
import { useLoad } from '@/tamsel/composables/use-load'
import { randomText, sameId } from '@/tamsel/helper/id'
import { toast } from '@/tamsel/helper/toast'
import { type Answer, unwrap } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { askAfterAlipayRealname, readPendingAlipayRealname, startAlipayRealname } from './alipay'
import { AlreadyReported, acceptedData, submissionFailureText } from './failures'
import { runNativeRealname } from './liveness'
import { normalizeRealnameStatus, REALNAME_VERIFIED, type RealnameStatus } from './status'

export type RealnameMethod = 'native' | 'alipay'

/** Resolves the answer of a confirmation, or nothing when that has to wait for the user's return. */
type Run = () => Promise<Answer<RealnameVerification> | undefined>

const BLANK_IDENTITY = { name: '', idCard: '' }

/**
 * Tests the shape only: seventeen digits, then a digit or an X in either case.
 */
const isIdCard = (text: string) => /^\d{17}[\dX]$/i.test(text)

const confirmationFailureText = (error: unknown) =>
  error instanceof AlreadyReported ? undefined : '认证结果确认中，请稍后返回重试'

/** The name and the number live in the form and in the one request that carries them: never in storage or a log. */
export function useRealname() {
  const { form, errors, validate, reset } = useForm(
    () => ({ method: undefined as RealnameMethod | undefined, ...BLANK_IDENTITY }),
    {
      method: [required('请选择认证方式')],
      name: [required('请输入姓名')],
      idCard: [satisfying(isIdCard, '请输入正确的身份证号码')],
    },
  )
  /** What a run has proved while this page was open. No later load takes it back. */
  const confirmed = ref<RealnameStatus>()
  const showsSuccess = ref(false)
  const user = useUserStore()

  // `confirmed` is read anew at each load, so the listener below has to set it before it reloads
  // for that request to be quiet.
  const status = useLoad(
    async () => normalizeRealnameStatus(await unwrap(getRealnameVerificationStatus({ quiet: !!confirmed.value }))),
    { on: 'demand', member: true, refusal: 'failed' },
  )

  // A loaded status counts only if it is authenticated; otherwise what a run has proved stands, so
  // a backend that still answers "not verified" cannot undo it.
  const identity = computed(() => (status.data?.authenticated ? status.data : confirmed.value))
  const isComplete = computed(() => !!form.method && form.name !== '' && isIdCard(form.idCard))

  const clearForm = () => void Object.assign(form, BLANK_IDENTITY)

  // Throws before anything is shown or emitted when the answer is not a verified one; the catch in
  // `perform` then picks the text.
  function completeRealname(answer: Answer<RealnameVerification>) {
    const result = normalizeRealnameStatus(acceptedData(answer))
    if (!result.authenticated) throw new Error('The run has not verified the member')
    showsSuccess.value = true
    toast(result.alreadyAuthenticated ? '你已经完成实名认证' : '实名认证成功')
    REALNAME_VERIFIED.emit(result)
  }

  // One at a time: the return from the face check shows the page again while its run is still open.
  const { run: perform, busy: isSubmitting } = useAction(
    async (run: Run, failureText: (error: unknown) => string | undefined) => {
      // Noted before the wait. If another member is signed in once the run ends, both its answer
      // and its failure are dropped. With no id at the start, the check lets everything through.
      const { memberId } = user
      const isSameMember = () => memberId === undefined || sameId(user.memberId, memberId)
      try {
        const answer = await run()
        if (answer !== undefined && isSameMember()) completeRealname(answer)
      } catch (error) {
        const text = isSameMember() && failureText(error)
        if (text) toast(text)
      }
    },
  )

  async function submitRealname() {
    if (isSubmitting.value || identity.value || status.status !== 'ready') return
    if (!validate()) return
    // A copy, so that `clearForm`, which the Alipay way is handed, does not empty the request as
    // well.
    const request = { name: form.name, idCard: form.idCard, requestId: Date.now().toString(36) + randomText(10) }
    await perform(
      () => (form.method === 'native' ? runNativeRealname(request) : startAlipayRealname(request, clearForm)),
      submissionFailureText,
    )
    // Reached after a failed run too, since `perform` catches what the run throws.
    Object.assign(request, BLANK_IDENTITY)
  }

  async function confirmPendingAlipayRealname() {
    const pending = readPendingAlipayRealname()
    if (pending) await perform(() => askAfterAlipayRealname(pending), confirmationFailureText)
  }

  // The pending run goes first because its success reloads the status by itself; the plain load
  // follows only if none has finished or is under way.
  onShow(async () => {
    await confirmPendingAlipayRealname()
    if (status.status === 'loading' && !status.isBusy) await status.reload()
  })
  onSignOut(() => {
    reset()
    confirmed.value = undefined
    showsSuccess.value = false
  })
  watch(
    () => user.isLogin && user.memberId,
    isKnown => isKnown && confirmPendingAlipayRealname(),
  )
  REALNAME_VERIFIED.on(result => {
    clearForm()
    confirmed.value = result
    void status.reload()
  })
  onUnload(clearForm)

  return reactive({ status, identity, form, errors, isComplete, isSubmitting, showsSuccess, submitRealname })
}
