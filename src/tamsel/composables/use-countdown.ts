import { computed, type MaybeRefOrGetter, ref, toValue, watch } from 'vue'
import { usePage } from '@/kit/pages'
import { useTimer } from './use-timer'

/** A part of a second counts as a whole one, so that the clock reads 0 only when the time is up. */
export function splitDuration(ms: number) {
  const total = Math.ceil(Math.max(0, ms) / 1000)
  return {
    totalSeconds: total,
    hours: Math.floor(total / 3600),
    minutes: Math.floor(total / 60) % 60,
    seconds: total % 60,
  }
}

export const padTwoDigits = (count: number) => String(count).padStart(2, '0')

/** The longest nap under another page. Timers count no further than 24 days. */
const HOUR_MS = 3_600_000

/**
 * Runs to a deadline (ms) by the clock, so it is right again after the phone has slept, and stops with its component.
 * Under another page it waits for its end alone. No deadline is no countdown: neither running nor over. `onEnd` is for an
 * end that it has run into, not for one that had passed when it started.
 */
export function useCountdown(deadline: MaybeRefOrGetter<number | undefined>, onEnd?: () => void) {
  const page = usePage()
  const remainingMs = ref(0)
  const timer = useTimer()

  function run() {
    remainingMs.value = Math.max(0, (toValue(deadline) ?? 0) - Date.now())
    if (remainingMs.value === 0) return timer.stop()
    timer.after(page.isShown ? remainingMs.value % 1000 || 1000 : Math.min(remainingMs.value, HOUR_MS), goOn)
  }

  function goOn() {
    if (remainingMs.value === 0) return
    run()
    if (remainingMs.value === 0) onEnd?.()
  }

  watch(() => toValue(deadline), run, { immediate: true, flush: 'sync' })
  watch(() => page.isShown, goOn, { flush: 'sync' })

  return {
    remaining: computed(() => splitDuration(remainingMs.value)),
    isRunning: computed(() => remainingMs.value > 0),
    isOver: computed(() => remainingMs.value === 0 && toValue(deadline) !== undefined),
  }
}
