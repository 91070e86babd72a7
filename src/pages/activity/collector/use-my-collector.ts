import { computed } from 'vue'
import { showModal } from '@/kit/messages'
import { onShow, usePage } from '@/kit/pages'
import { cancel, getMy } from '@/tamsel/api/energy/collector'
import { useAction } from '@/tamsel/composables/use-action'
import { useCountdown } from '@/tamsel/composables/use-countdown'
import { useLoad } from '@/tamsel/composables/use-load'
import { decimalOf } from '@/tamsel/helper/number'
import { toast } from '@/tamsel/helper/toast'
import { isSuccess, unwrap } from '@/tamsel/request'
import { changeMembership } from './change-membership'
import { describeMembership } from './membership'

const EXIT_QUESTION = {
  title: '确认申请退出',
  content: '申请后收藏家权益立即停止，冻结算力进入解冻流程，完成后返还可用余额。是否继续？',
}

async function fetchMembership() {
  const membership = await unwrap(getMy())
  if (!membership) return undefined
  const seconds = decimalOf(membership.remainingRedeemSeconds)?.toNumber()
  const isCounting = membership.status === 'ACTIVE' && seconds !== undefined
  return { ...membership, lockEndsAt: isCounting ? Date.now() + Math.ceil(seconds) * 1000 : undefined }
}

export function useMyCollector() {
  const page = usePage()
  const membership = useLoad(fetchMembership, { on: 'demand', member: true, refusal: 'failed' })
  /** Blank first: a state that may have passed must not go on offering its button when the load fails. */
  const loadMyCollector = () => membership.reload({ clear: true })
  // The end of the countdown only asks again: whether the member may leave is the backend's word. A page that returns
  // asks anyway.
  const { remaining } = useCountdown(
    () => membership.data?.lockEndsAt,
    () => page.isShown && loadMyCollector(),
  )

  const view = computed(() => {
    const held = membership.data
    return held && describeMembership(held, held.lockEndsAt === undefined ? undefined : remaining.value.totalSeconds)
  })

  const { run: leave, busy: isSubmitting } = useAction(async () => {
    const answer = await changeMembership('退出收藏家', 'collector-cancel', idempotencyKey =>
      cancel({ idempotencyKey }),
    )
    if (isSuccess(answer)) toast('退出申请已提交')
    // Whatever was said, the member may have left by an attempt whose answer was lost.
    await loadMyCollector()
  })

  async function requestCollectorExit() {
    if (membership.data?.status !== 'ACTIVE' || membership.data.redeemable !== true) return
    if ((await showModal(EXIT_QUESTION)).confirm) await leave()
  }

  // Whoever has closed the login popup is not asked again at every return.
  onShow(() => membership.status === 'signedOut' || loadMyCollector())

  return { membership, view, isSubmitting, loadMyCollector, requestCollectorExit }
}
