import { computed, ref, shallowRef } from 'vue'
import { showModal } from '@/kit/messages'
import { onHide, onUnload } from '@/kit/pages'
import { type PayOrder, PayOrderStatus, pollOrder, wasPaid } from '@/tamsel/api/pay/order'
import { onSignIn } from '@/tamsel/composables/on-member-change'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useTimer } from '@/tamsel/composables/use-timer'
import { latestOnly } from '@/tamsel/helper/async'
import { answerOf, type Id, isSuccess } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'

export type PayResult = 'unpaid' | 'paid' | 'failed' | 'closed'

const MOST_QUERIES = 5
const QUERY_INTERVAL_MS = 2000
const RESTART_DELAY_MS = 100

/** The backend's last word on a payment, if it has one. */
function verdictOf(payOrder: PayOrder | null) {
  if (!payOrder || payOrder.status === PayOrderStatus.CLOSED) return 'closed'
  return wasPaid(payOrder) ? 'paid' : undefined
}

/**
 * How a payment ended. What the phone has seen (`payState`) stands until the backend has a verdict, and `findOut`
 * checks it once; without it the backend is asked five times, and then the user. Hiding the page ends the asking, and
 * without a member it rests after the first question, which has asked them to sign in.
 */
export function usePayResult(id: Id, payState: string | undefined) {
  const result = ref<PayResult>(payState === 'success' ? 'paid' : payState === 'fail' ? 'failed' : 'unpaid')
  const payOrder = shallowRef<PayOrder>()
  /** The latest query brought no readable order. */
  const isUnanswered = ref(false)
  const user = useUserStore()
  const rests = computed(() => isUnanswered.value && !user.isLogin)
  const queries = latestOnly()
  const timer = useTimer()
  let isSettled = false

  async function query(count = 1) {
    if (isSettled) return
    const isLatest = queries.begin()
    const answer = await answerOf(pollOrder(id, true))
    if (!isLatest()) return
    const isRead = isSuccess(answer) && (!answer.data || typeof answer.data.status === 'number')
    isUnanswered.value = !isRead
    if (isRead) {
      const verdict = verdictOf(answer.data)
      payOrder.value = answer.data ?? undefined
      result.value = verdict ?? result.value
      isSettled = verdict !== undefined
    }
    if (result.value !== 'unpaid' || rests.value) return
    if (count < MOST_QUERIES) timer.after(QUERY_INTERVAL_MS, () => query(count + 1))
    else await askUser()
  }

  async function askUser() {
    result.value = 'failed'
    const { confirm } = await showModal({
      title: '确认支付',
      content: '未检测到您的支付结果,请确认您是否已经支付完成？',
      confirmText: '我已支付',
    })
    if (!confirm || isSettled) return
    result.value = 'unpaid'
    timer.after(RESTART_DELAY_MS, query)
  }

  function askAgain() {
    if (result.value === 'failed' && payState !== 'fail') result.value = 'unpaid'
    isUnanswered.value = false
    return query()
  }

  const findOut = async () => rests.value || query()

  function stop() {
    queries.cancel()
    timer.stop()
  }

  onHide(stop)
  onUnload(stop)
  onSignIn(findOut)
  onSignOut(() => (payOrder.value = undefined))

  return { result, payOrder, isUnanswered, rests, findOut, askAgain }
}
