import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { onShow } from '@/kit/pages'
import {
  type ComputeTransfer,
  getAccountList,
  getComputeTransferMaxAmount,
  quoteComputeTransfer,
  type TransferQuote,
  transferCompute,
} from '@/tamsel/api/energy/asset'
import { type CollectorMembership, getMy } from '@/tamsel/api/energy/collector'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { type Decimal, rowsOf } from '@/tamsel/api/values'
import { onMemberChange } from '@/tamsel/composables/on-member-change'
import { useAction } from '@/tamsel/composables/use-action'
import { useExit } from '@/tamsel/composables/use-exit'
import { useLoad } from '@/tamsel/composables/use-load'
import { eachOf, useOnlyOnce } from '@/tamsel/composables/use-only-once'
import { useTimer } from '@/tamsel/composables/use-timer'
import { latestOnly } from '@/tamsel/helper/async'
import { errorText } from '@/tamsel/helper/error'
import { amountOf } from '@/tamsel/helper/number'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, dataOf, failureOf, isSuccess, Refusal, unwrap } from '@/tamsel/request'
import { back } from '@/tamsel/router'
import { useUserLookup } from '../lookup/use-user-lookup'
import { clampToMaxAmount, computeAccountOf, feeRateText, sanitizeTransferAmount, wholePartOf } from './amounts'

/** Long enough for the tap that took the focus away to arrive first. */
const REFRESH_DELAY_MS = 300
const BACK_DELAY_MS = 800

export interface CollectorQuestion {
  membership: CollectorMembership
  quote: TransferQuote
  answer(isConfirmed: boolean): void
}

const operationOf = ({ receiverUserId, amount }: ComputeTransfer) => `compute-transfer:${receiverUserId}:${amount}`

export function useTransfer() {
  const amount = ref('')
  const quote = shallowRef<TransferQuote>()
  const fallbackFeeRate = ref<Decimal>()
  const question = shallowRef<CollectorQuestion>()
  /** The operation that went out and got no answer: the backend may or may not have carried it out. */
  const unanswered = ref<string>()
  const isDone = ref(false)

  const quotes = latestOnly()
  const deferredRefresh = useTimer()
  const exit = useExit()
  const receiver = useUserLookup({ onFound: () => refreshTransferQuote() })
  const account = useLoad(async () => computeAccountOf(rowsOf(await unwrap(getAccountList()))), {
    on: 'show',
    member: true,
    refusal: 'failed',
    onLoaded({ feeRate }) {
      fallbackFeeRate.value = feeRate
    },
  })
  const membership = useLoad(() => unwrap(getMy()), { on: 'show', member: true })
  const sending = eachOf((operation: string) =>
    useOnlyOnce(
      (transfer: ComputeTransfer, idempotencyKey: string) => answerOf(transferCompute({ ...transfer, idempotencyKey })),
      persistentKey(operation),
    ),
  )
  const { run: submit, busy: isSubmitting } = useAction(submitComputeTransfer)

  const draft = computed(() =>
    receiver.user && amountOf(amount.value).gt(0)
      ? { receiverUserId: receiver.user.userId, amount: amount.value }
      : undefined,
  )
  const isRetry = computed(() => !!draft.value && operationOf(draft.value) === unanswered.value)
  const isClosed = computed(() => isSubmitting.value || isDone.value)

  function dropQuote() {
    deferredRefresh.stop()
    quotes.cancel()
    quote.value = undefined
  }

  function typeAmount(typed: string) {
    amount.value = sanitizeTransferAmount(typed)
    dropQuote()
  }

  /** Fits the amount to the maximum, and resolves its quote unless something newer has come between. */
  async function refreshTransferQuote({ takesAll = false } = {}) {
    // If the unanswered transfer went through, the maximum has shrunk, and a lowered amount would be a second transfer.
    if (isRetry.value && !takesAll) return undefined
    dropQuote()
    const isLatest = quotes.begin()
    try {
      const limit = await answerOf(getComputeTransferMaxAmount())
      if (!isLatest() || !isSuccess(limit)) return undefined
      const maximum = wholePartOf(limit.data?.maxTransferAmount)
      amount.value = takesAll ? sanitizeTransferAmount(maximum) : clampToMaxAmount(amount.value, maximum)
      fallbackFeeRate.value = limit.data?.feeRate ?? fallbackFeeRate.value

      const quoted = draft.value && (await dataOf(quoteComputeTransfer(draft.value)))
      if (!isLatest() || !quoted) return undefined
      quote.value = quoted
      return quoted
    } catch (error) {
      toast(errorText(error, '查询最大可转数量失败'))
      return undefined
    }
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
    const operation = operationOf(transfer)
    const answer = await sending(operation).send(transfer)
    const isAnswered = isSuccess(answer) || failureOf(answer) instanceof Refusal
    unanswered.value = isAnswered ? undefined : operation
    if (!isSuccess(answer)) return
    isDone.value = true
    toast('传输成功')
    exit.leaveAfter(BACK_DELAY_MS, back)
  }

  async function submitComputeTransfer() {
    if (isDone.value) return
    if (!receiver.user) return toast('请先核验接收用户')
    if (!draft.value) return toast('请输入传输算力')
    deferredRefresh.stop()
    if (!isRetry.value) {
      const quoted = await refreshTransferQuote()
      if (!quoted) return
      if (quoted.balanceSufficient === false) return toast('可用算力不足')
      if (!(await agreesTo(quoted))) return
    }
    await send(draft.value).catch(error => toast(errorText(error, '传输失败，请重试')))
  }

  function startOver() {
    question.value?.answer(false)
    typeAmount('')
    unanswered.value = undefined
    isDone.value = false
  }

  watch(() => receiver.user, dropQuote, { flush: 'sync' })
  // Whoever went elsewhere during the success toast comes back to a blank form.
  onShow(() => isDone.value && startOver())
  onMemberChange(() => {
    fallbackFeeRate.value = undefined
    startOver()
  })
  onScopeDispose(quotes.cancel)

  return {
    account,
    receiver,
    amount,
    quote,
    feeRate: computed(() => feeRateText(quote.value, fallbackFeeRate.value)),
    question,
    isRetry,
    isClosed,
    typeAmount,
    refreshSoon,
    takeAll: () => refreshTransferQuote({ takesAll: true }),
    submit,
  }
}
