import { computed, type MaybeRefOrGetter, readonly, ref, toValue, watch } from 'vue'
import { usePage } from '@/kit/pages'
import { timeFormat } from '@/tamsel/helper/date'
import { useTimer } from './use-timer'

export interface ClockOptions {
  /** How far the server's clock is ahead of the phone's. */
  offsetMs?: MaybeRefOrGetter<number>
  /** It stands still unless this holds, and catches up at once: `() => page.isShown`. Reactive. */
  when?(): boolean
}

/**
 * The time in ms, renewed every second. What starts or ends under an open page is worked out from it:
 * `computed(() => activityStatus(startTime, endTime, now.value))`. A single figure that counts down takes `useCountdown`.
 */
export function useClock({ offsetMs = 0, when = () => true }: ClockOptions = {}) {
  const now = ref(0)
  const timer = useTimer()

  function tick() {
    now.value = Date.now() + toValue(offsetMs)
    if (when()) timer.after(1000, tick)
    else timer.stop()
  }

  watch([() => toValue(offsetMs), when], tick, { immediate: true, flush: 'sync' })

  return readonly(now)
}

/** "2026-03-04" by the phone's clock. It turns at midnight, or when the page is shown again. */
export function useToday() {
  const page = usePage()
  const now = useClock({ when: () => page.isShown })
  return computed(() => timeFormat(now.value))
}
