/*
 * Keeps the backend's last word on a member's inviter and turns its remaining seconds into a
 * deadline for a countdown. Both load and expire take a turn from the same latestOnly, so an
 * answer that was overtaken, or that arrives after forget, is dropped. What callers read is
 * computed from status and countdown together, so the right to bind ends with the time, without
 * another request.
 */
import { computed, ref, shallowRef } from 'vue'
import { showModal } from '@/kit/messages'
import { getUpdateParentStatus, INVITER_STATUS, type InviterStatus } from '@/tamsel/api/member/user'
import { useCountdown } from '@/tamsel/composables/use-countdown'
import { latestOnly } from '@/tamsel/helper/async'
import { dataOf, isSuccess, messageOf } from '@/tamsel/request'
import { inviterEntryVisible, isBound, isExpired, windowSeconds } from './binding-window'

const TOO_MANY_REQUESTS = 429

class RateLimited extends Error {}

/** Whether this failure was the backend asking for patience; the user has then been told so. */
export function explainRateLimit(error: unknown) {
  if (!(error instanceof RateLimited)) return false
  void showModal({ title: '提示', content: error.message, showCancel: false, confirmText: '我知道了' })
  return true
}

/** Whether the member has an inviter, and how long they may still choose one. */
export function useInviterStatus() {
  const status = shallowRef<InviterStatus>()
  const deadline = ref<number>()
  const loads = latestOnly()
  const { remaining } = useCountdown(deadline, expire)

  const secondsLeft = computed(() => (isExpired(status.value) ? 0 : remaining.value.totalSeconds))

  function startInviterCountdown(seconds: unknown) {
    deadline.value = isBound(status.value) ? undefined : Date.now() + windowSeconds(seconds) * 1000
  }

  function keep(fresh: InviterStatus) {
    // The status goes first: startInviterCountdown reads it, and gives a bound member no deadline.
    status.value = fresh
    startInviterCountdown(fresh.remainingSeconds)
  }

  /** By now the backend may have assigned an inviter of its own. */
  async function expire() {
    // Set before asking, so binding ends at once and stays ended if the request brings nothing.
    status.value = { status: INVITER_STATUS.EXPIRED, eligible: false, remainingSeconds: 0 }
    const isLatest = loads.begin()
    const fresh = await dataOf(getUpdateParentStatus())
    if (fresh && isLatest()) keep(fresh)
  }

  /** Throws the words for the user. */
  async function load() {
    const isLatest = loads.begin()
    const answer = await getUpdateParentStatus()
    if (!isLatest()) return
    // Tested before the general failure, which would catch it too and lose the class that
    // explainRateLimit looks for.
    if (answer && answer.code === TOO_MANY_REQUESTS) throw new RateLimited(messageOf(answer, '请求频繁，请稍后再试'))
    if (!isSuccess(answer) || !answer.data) throw new Error(messageOf(answer, '邀请人状态获取失败'))
    keep(answer.data)
  }

  function forget() {
    loads.cancel()
    status.value = undefined
    deadline.value = undefined
  }

  return {
    secondsLeft,
    isBound: computed(() => isBound(status.value)),
    isEntryVisible: computed(() => inviterEntryVisible(status.value, secondsLeft.value)),
    canBind: computed(() => status.value?.eligible === true && secondsLeft.value > 0),
    load,
    // A failure leaves the earlier status in place; apart from the rate limit's dialog, the user
    // hears nothing of it.
    reloadQuietly: () => load().catch(explainRateLimit),
    startInviterCountdown,
    forget,
  }
}
