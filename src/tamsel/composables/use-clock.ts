import { type MaybeRefOrGetter, readonly, ref, toValue, watch } from 'vue'
import { useTimer } from './use-timer'

export interface ClockOptions {
  /** How far the server's clock is ahead of the phone's. */
  offsetMs?: MaybeRefOrGetter<number>
  /** It stands still unless this holds, and catches up at once: `() => page.isShown`. Reactive. */
  when?(): boolean
}

/** The time in ms, renewed every second, for a screen on which several figures follow it. One takes `useCountdown`. */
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
