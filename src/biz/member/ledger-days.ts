import { computed, ref } from 'vue'
import { timeFormat } from '@/tamsel/helper/date'

/** The days that a ledger lists, today alone at first, and their bounds as the backend wants them. */
export function useLedgerDays() {
  const today = timeFormat(new Date())
  const days = ref<[first: string, last: string]>([today, today])
  const bounds = computed(() => [`${days.value[0]} 00:00:00`, `${days.value[1]} 23:59:59`] as const)
  const query = computed(() => ({ 'createTime[0]': bounds.value[0], 'createTime[1]': bounds.value[1] }))
  return { today, days, bounds, query }
}
