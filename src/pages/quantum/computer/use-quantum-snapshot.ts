import { computed, type Ref, ref, watch } from 'vue'
import { onShow } from '@/kit/pages'
import type { QuantumLevelRule } from '@/tamsel/api/energy/quantum'
import * as quantumApi from '@/tamsel/api/energy/quantum'
import { useClock } from '@/tamsel/composables/use-clock'
import { type Load, useLoad } from '@/tamsel/composables/use-load'
import { type Answer, unwrap } from '@/tamsel/request'
import { quantumTimeValue } from './format'

const ON_DEMAND = { on: 'demand', refusal: 'failed' } as const

/** Whatever goes wrong gets words, because the notice bar is there only while it has some. */
function worded<Data>(call: Promise<Answer<Data>>, fallback: string) {
  const answer = call.catch(() => Promise.reject(new Error('网络连接失败，请重试')))
  return unwrap(answer, fallback)
}

/** The computer of `player` as last read, its level rules and the server's clock. Without a player nothing is asked. */
export function useQuantumSnapshot(player: Readonly<Ref<string>>, onLoaded: () => void) {
  const offsetMs = ref(0)
  const isSilent = ref(false)

  const state = useLoad(async () => (player.value ? worded(quantumApi.snapshot(), '加载失败，请重试') : undefined), {
    ...ON_DEMAND,
    onLoaded({ serverTime, enabled }) {
      offsetMs.value = (quantumTimeValue(serverTime) || Date.now()) - Date.now()
      if (enabled && !levels.data?.length && !levels.isBusy) void levels.reload()
      onLoaded()
    },
  })
  const levels: Load<QuantumLevelRule[]> = useLoad(
    async () => (state.data ? worded(quantumApi.rules(), '等级规则加载失败') : undefined),
    ON_DEMAND,
  )

  async function refresh({ silent = false } = {}) {
    isSilent.value = silent
    await state.reload()
  }

  watch(player, () => {
    isSilent.value = false
    void state.reload({ clear: true })
    void levels.reload({ clear: true })
  })
  onShow(() => refresh())

  return {
    snapshot: computed(() => state.data),
    rules: computed(() => levels.data ?? []),
    now: useClock(offsetMs),
    loading: computed(() => state.isBusy && !isSilent.value),
    /** Why the latest load failed. What was loaded before stays. */
    failure: computed(() => state.message || levels.message),
    refresh,
  }
}
