import { computed, ref, watch } from 'vue'
import { useToday } from '@/tamsel/composables/use-clock'

type Days = [first: string, last: string]

/**
 * The days that a ledger lists, and their bounds as the backend wants them. Until others are chosen that is today alone,
 * also when today turns into another day: then `listAgain` is called.
 */
export function useLedgerDays(listAgain: () => unknown) {
  const today = useToday()
  const chosen = ref<Days>()
  const days = computed<Days>({
    get: () => chosen.value ?? [today.value, today.value],
    set(range) {
      chosen.value = range.every(day => day === today.value) ? undefined : range
    },
  })
  const bounds = computed(() => [`${days.value[0]} 00:00:00`, `${days.value[1]} 23:59:59`] as const)
  const query = computed(() => ({ 'createTime[0]': bounds.value[0], 'createTime[1]': bounds.value[1] }))

  watch(today, () => chosen.value || listAgain())

  return { today, days, bounds, query }
}
