import { computed, type MaybeRefOrGetter, readonly, ref, toValue, watch } from 'vue'
import { usePage } from '@/kit/pages'
import { chinaDay } from '@/tamsel/helper/date'
import { useTimer } from './use-timer'

/**
 * The time in ms, renewed every second while the page is shown. What starts or ends under an open page is worked out from
 * it: `computed(() => activityStatus(startTime, endTime, now.value))`. A single figure that counts down takes `useCountdown`.
 * `offsetMs` is how far the server's clock is ahead of the phone's.
 */
export function useClock(offsetMs: MaybeRefOrGetter<number> = 0) {
  const page = usePage()
  const now = ref(0)
  const timer = useTimer()

  function tick() {
    now.value = Date.now() + toValue(offsetMs)
    if (page.isShown) timer.after(1000, tick)
    else timer.stop()
  }

  watch([() => toValue(offsetMs), () => page.isShown], tick, { immediate: true, flush: 'sync' })

  return readonly(now)
}

/** "2026-03-04", the day in China. It turns at midnight there, or when the page is shown again. */
export function useToday() {
  const now = useClock()
  return computed(() => chinaDay(now.value))
}
