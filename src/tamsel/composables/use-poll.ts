import { onScopeDispose, watch } from 'vue'
import { usePage } from '@/kit/pages'
import { createPoller, type PollerOptions } from '@/tamsel/helper/poller'
import { quietly } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'

interface PollOptions<Result> extends PollerOptions<Result> {
  /** Polls only while this holds. Reactive. */
  when?(): boolean
  /** Goes on under a covering page and in the background, where it otherwise rests. */
  whileHidden?: boolean
}

/**
 * Asks again and again, in the background. It rests without a member and ends with its page:
 * `usePoll(refresh, { everyMs: 10_000, when: () => isIssuing.value })`.
 */
export function usePoll<Result>(ask: () => Promise<Result>, { when, whileHidden, ...options }: PollOptions<Result>) {
  const page = usePage()
  const user = useUserStore()
  const poller = createPoller(() => quietly(ask), options)

  watch(
    () => user.isLogin && (whileHidden || page.isShown) && (when?.() ?? true),
    polls => (polls ? poller.start() : poller.stop()),
    { immediate: true },
  )
  onScopeDispose(poller.stop)
}
