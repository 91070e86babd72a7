import { computed, onScopeDispose, ref, shallowRef, toRef, watch } from 'vue'
import { onShow } from '@/kit/pages'
import {
  type ComputeTransfer,
  getAccountList,
  getComputeTransferMaxAmount,
  quoteComputeTransfer,
  type TransferQuote,
} from '@/tamsel/api/energy/asset'
import { type CollectorMembership, getMy } from '@/tamsel/api/energy/collector'
import { formatDecimal } from '@/tamsel/api/energy/helpers'
import type { Decimal } from '@/tamsel/api/values'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { useExit } from '@/tamsel/composables/use-exit'
import { useForm } from '@/tamsel/composables/use-form'
import { useLoad } from '@/tamsel/composables/use-load'
import { useTimer } from '@/tamsel/composables/use-timer'
import { latestOnly } from '@/tamsel/helper/async'
import { errorText } from '@/tamsel/helper/error'
import { rowsOf } from '@/tamsel/helper/list'
import { amountOf } from '@/tamsel/helper/number'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, currentTone, dataOf, isSuccess, quietly, unwrap } from '@/tamsel/request'
import { back } from '@/tamsel/router'
import { useUserLookup } from '../lookup/use-user-lookup'
import type { UserLookupResult } from '../lookup/user-lookup'
import { clampToMaxAmount, computeAccountOf, feeRateText, sanitizeTransferAmount, wholePartOf } from './amounts'
import { isUnansweredTransfer, sendTransfer } from './sending'

/** Long enough for the tap that took the focus away to arrive first. */
const REFRESH_DELAY_MS = 300
/** Whoever stops typing sees what it costs, before the button asks them to have read it. They may yet type on. */
const TYPING_PAUSE_MS = 700
const BACK_DELAY_MS = 800
const NOT_ENOUGH = '可用算力不足'

export interface CollectorQuestion {
  membership: CollectorMembership
  quote: TransferQuote
  answer(isConfirmed: boolean): void
}

export function useTransfer() {
  const { form, errors, validate, reset } = useForm(() => ({ amount: '' }), {
    amount: [amount => !amountOf(amount).gt(0) && '请输入传输算力'],
  })
  /** Of what stands in the field, what can be sent: "12." → "12" */
  const amount = computed({
    get: () => sanitizeTransferAmount(form.amount),
    set(text) {
      form.amount = text
    },
  })
  const quote = shallowRef<TransferQuote>()
  const fallbackFeeRate = ref<Decimal>()
  const question = shallowRef<CollectorQuestion>()
  const isDone = ref(false)
  /** The amount before any lowering. */
  let typedAmount = ''

  const quotes = latestOnly()
  const deferredRefresh = useTimer()
  const exit = useExit()
  const receiver = useUserLookup({ onFound: quoteFor })
  const account = useLoad(async () => computeAccountOf(rowsOf(await unwrap(getAccountList()))), {
    member: true,
    refusal: 'failed',
    onLoaded({ feeRate }) {
      fallbackFeeRate.value = feeRate
    },
  })
  const membership = useLoad(() => unwrap(getMy()), { member: true })
  const { run: sendDraft, busy: isSubmitting } = useAction(submitComputeTransfer, { isDone: Boolean })

  const draft = computed(() =>
    receiver.user && amountOf(amount.value).gt(0)
      ? { receiverUserId: receiver.user.userId, amount: amount.value }
      : undefined,
  )
  /** What stands on screen for a tap to agree to; nothing while the panel holds no quote. */
  const shownTerms = computed(
    () =>
      quote.value &&
      `传输 ${formatDecimal(amount.value, 6)}，合计支出 ${formatDecimal(quote.value.totalDebitAmount, 6)}`,
  )
  const isUnanswered = computed(() => !!draft.value && isUnansweredTransfer(draft.value))
  const isClosed = computed(() => isSubmitting.value || isDone.value)

  function dropQuote() {
    deferredRefresh.stop()
    quotes.cancel()
    quote.value = undefined
  }

  function typeAmount(typed: string) {
    typedAmount = sanitizeTransferAmount(typed)
    amount.value = typed
    dropQuote()
    if (draft.value)
      deferredRefresh.after(TYPING_PAUSE_MS, () => quietly(() => refreshTransferQuote({ isTyping: true })))
  }

  /**
   * Fits the amount to the maximum, and resolves its quote unless something newer has come between. The last quote of
   * the same amount stays on screen meanwhile. While it is typed, an amount that is too high stays as it is, unquoted.
   */
  async function refreshTransferQuote({ takesAll = false, isTyping = false } = {}) {
    deferredRefresh.stop()
    const alike = currentTone()
    const isLatest = quotes.begin()
    let quoted: TransferQuote | undefined
    try {
      const limit = await answerOf(getComputeTransferMaxAmount())
      if (!isLatest() || !isSuccess(limit)) return undefined
      const maximum = wholePartOf(limit.data?.maxTransferAmount)
      // If the unanswered transfer went through, the maximum has shrunk, and a lowered amount would be a second transfer.
      const kept = isUnanswered.value ? amount.value : clampToMaxAmount(amount.value, maximum)
      const fitting = takesAll ? sanitizeTransferAmount(maximum) : kept
      if (isTyping && fitting !== amount.value) return undefined
      fallbackFeeRate.value = limit.data?.feeRate ?? fallbackFeeRate.value
      // Not even one whole unit can be sent. A typed amount stays, for at 0 the next tap would ask for one.
      if (fitting === '0' || (takesAll && maximum === '0')) {
        if (takesAll || isSubmitting.value) toast(NOT_ENOUGH)
        return undefined
      }
      // A point that has just been typed stays.
      if (fitting !== amount.value) amount.value = fitting
      if (takesAll) typedAmount = amount.value

      const asked = draft.value
      quoted = asked && (await alike(() => dataOf(quoteComputeTransfer(asked))))
      return isLatest() ? quoted : undefined
    } catch (error) {
      toast(errorText(error, '查询最大可转数量失败'))
      return undefined
    } finally {
      if (isLatest()) quote.value = quoted
    }
  }

  /** An amount that was typed first has been lowered before anybody could know that it repeats an unanswered transfer. */
  function quoteFor({ userId }: UserLookupResult) {
    if (isUnansweredTransfer({ receiverUserId: userId, amount: typedAmount })) typeAmount(typedAmount)
    return refreshTransferQuote()
  }

  /** Closing the field for a submission takes its focus too, and a refresh would outdate the submission's own. */
  function refreshSoon() {
    if (!isClosed.value) deferredRefresh.after(REFRESH_DELAY_MS, refreshTransferQuote)
  }

  async function agreesTo(quoted: TransferQuote) {
    const held = membership.data
    if (held?.status !== 'ACTIVE') return true
    const isConfirmed = await new Promise<boolean>(answer => {
      question.value = { membership: held, quote: quoted, answer }
    })
    question.value = undefined
    return isConfirmed
  }

  async function send(transfer: ComputeTransfer) {
    const answer = await sendTransfer(transfer)
    if (answer === null) return account.reload()
    if (!isSuccess(answer)) return
    isDone.value = true
    toast('传输成功')
    exit.leaveAfter(BACK_DELAY_MS, back)
  }

  async function submitComputeTransfer() {
    if (!draft.value) return
    deferredRefresh.stop()
    const agreedTerms = shownTerms.value
    const quoted = await refreshTransferQuote()
    if (!quoted) return
    // What an unanswered transfer took is no longer there.
    if (quoted.balanceSufficient === false && !isUnanswered.value) return toast(NOT_ENOUGH)
    if (shownTerms.value !== agreedTerms) {
      toast(`${shownTerms.value}，请核对后再次确认`)
      return true
    }
    if (!(await agreesTo(quoted))) return
    await send(draft.value)
  }

  /** The checks come before the fields close, or a wrong one could not take the focus. */
  async function submit() {
    if (!isClosed.value && receiver.demand() && validate()) await sendDraft()
  }

  function startOver() {
    question.value?.answer(false)
    reset()
    typeAmount('')
    isDone.value = false
  }

  watch(() => receiver.user, dropQuote, { flush: 'sync' })
  watch(amount, () => (quote.value = undefined), { flush: 'sync' })
  // Whoever went elsewhere during the success toast comes back to a blank form.
  onShow(() => isDone.value && startOver())
  onSignOut(() => {
    fallbackFeeRate.value = undefined
    startOver()
  })
  onScopeDispose(quotes.cancel)

  return {
    account,
    receiver,
    amount: toRef(form, 'amount'),
    errors,
    quote,
    feeRate: computed(() => feeRateText(quote.value, fallbackFeeRate.value)),
    question,
    shownTerms,
    isUnanswered,
    isClosed,
    typeAmount,
    refreshSoon,
    takeAll: () => refreshTransferQuote({ takesAll: true }),
    submit,
  }
}
