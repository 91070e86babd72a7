import { computed, type MaybeRefOrGetter, ref, toValue, watch } from 'vue'
import type { ClockOptions } from './use-clock'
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

export const twoDigits = (count: number) => String(count).padStart(2, '0')

/**
 * Runs to a deadline (ms) by the clock, so it is right again after the phone has slept, and stops with its component.
 * No deadline is no countdown: neither running nor over. `onEnd` is for an end that it has run into, not for one that
 * had passed when it started or went on.
 */
export function useCountdown(
  deadline: MaybeRefOrGetter<number | undefined>,
  onEnd?: () => void,
  { offsetMs = 0, when = () => true }: ClockOptions = {},
) {
  const remainingMs = ref(0)
  const timer = useTimer()

  function tick() {
    remainingMs.value = Math.max(0, (toValue(deadline) ?? 0) - Date.now() - toValue(offsetMs))
    if (remainingMs.value === 0 || !when()) return timer.stop()
    timer.after(remainingMs.value % 1000 || 1000, () => {
      tick()
      if (remainingMs.value === 0) onEnd?.()
    })
  }

  watch([() => toValue(deadline), () => toValue(offsetMs), when], tick, { immediate: true, flush: 'sync' })

  return {
    remaining: computed(() => splitDuration(remainingMs.value)),
    isRunning: computed(() => remainingMs.value > 0),
    isOver: computed(() => remainingMs.value === 0 && toValue(deadline) !== undefined),
  }
}
