import { computed, ref, toRef, watch } from 'vue'
import { usePage } from '@/kit/pages'
import type { QuantumActionKind } from '@/tamsel/api/energy/quantum'
import { useOnlyOnce } from '@/tamsel/composables/use-only-once'
import { usePoll } from '@/tamsel/composables/use-poll'
import { mallReviewMode } from '@/tamsel/config/mall-review'
import { latestOnly } from '@/tamsel/helper/async'
import { errorText } from '@/tamsel/helper/error'
import { toastSuccess } from '@/tamsel/helper/toast'
import { isSuccess, messageOf } from '@/tamsel/request'
import { UnsavedWriteError } from '@/tamsel/request/request-numbers'
import { showAuthModal } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import {
  createQuantumAction,
  isDefinite,
  isSendable,
  type QuantumActionBody,
  type QuantumPendingAction,
  quantumPendingKey,
  sendQuantumAction,
} from './action'
import { useQuantumSnapshot } from './use-quantum-snapshot'

const RELOAD_EVERY_MS = 5000
const UNCONFIRMED = '操作结果待确认，请重试原操作'

export type QuantumComputer = ReturnType<typeof useQuantumComputer>

/**
 * The signed-in member's computer, kept fresh while the page shows. One action is open at a time: it is stored before
 * it goes out, and until it has had a definite answer it can only be sent again.
 */
export function useQuantumComputer() {
  const page = usePage()
  const user = useUserStore()
  const busy = ref(false)
  /** Why the latest action failed, until the next load has something newer to say. */
  const setback = ref('')
  const executions = latestOnly()

  const owner = computed(() => (user.isLogin ? String(user.memberId || '') : ''))
  const player = computed(() => (mallReviewMode.value ? '' : owner.value))
  const { snapshot, rules, now, loading, failure, refresh } = useQuantumSnapshot(player, forgetSetback)
  const ready = computed(() => player.value !== '' && snapshot.value?.enabled === true)

  const actions = useOnlyOnce(sendAsOwner, {
    newNumber: action => action.data.requestNo,
    storageKey: quantumPendingKey,
    isFinal: isDefinite,
  })
  const pending = computed(() => {
    const action = owner.value ? actions.pending()?.write : undefined
    return isSendable(action) ? action : undefined
  })

  function forgetSetback() {
    setback.value = ''
  }

  /** An answer that arrives under another member counts as none: the action stays open for its sender. */
  async function sendAsOwner(action: QuantumPendingAction) {
    const sender = owner.value
    const answer = await sendQuantumAction(action)
    return owner.value === sender && answer
  }

  async function outcomeOf(action: QuantumPendingAction) {
    try {
      const answer = await actions.send(action)
      return { wasSent: true, problem: isSuccess(answer) ? '' : messageOf(answer, UNCONFIRMED) }
    } catch (error) {
      return { wasSent: !(error instanceof UnsavedWriteError), problem: errorText(error, `网络异常，${UNCONFIRMED}`) }
    }
  }

  async function carryOut(action: QuantumPendingAction) {
    const isCurrent = executions.begin()
    busy.value = true
    const { wasSent, problem } = await outcomeOf(action)
    if (!isCurrent()) return false
    if (!problem && action.kind !== 'auto') toastSuccess('操作成功')

    // First the reload, then the message: it stands beside fresh balances, and that reload does not wipe it.
    if (wasSent) await refresh({ silent: true })
    if (!isCurrent()) return false
    setback.value = problem
    busy.value = false
    return !problem
  }

  /** Sends a new action, or without arguments the pending one again. Resolves whether it was carried out. */
  async function execute(...intent: [kind: QuantumActionKind, body: QuantumActionBody] | []) {
    if (busy.value || !ready.value) return false
    if (intent.length === 0) return pending.value ? carryOut(pending.value) : false
    if (!pending.value) return carryOut(createQuantumAction(...intent))
    setback.value = '上一笔操作结果待确认，请先重试原操作'
    return false
  }

  watch(player, () => {
    executions.cancel()
    busy.value = false
    forgetSetback()
  })
  usePoll(() => refresh({ silent: true }), {
    everyMs: RELOAD_EVERY_MS,
    when: () => player.value !== '' && !busy.value && !loading.value,
    onAnswer: forgetSetback,
  })

  return {
    snapshot,
    rules,
    now,
    error: computed(() => (busy.value ? '' : setback.value || failure.value)),
    loading,
    busy,
    pending,
    needsRetry: computed(() => !!pending.value && !busy.value),
    /** No new action can be begun. */
    blocked: computed(() => busy.value || !!pending.value || !ready.value),
    owner,
    ready,
    visible: toRef(() => page.isShown),
    restricted: mallReviewMode,
    refresh,
    execute,
    login: () => showAuthModal(),
  }
}
