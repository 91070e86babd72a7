import { computed, reactive, ref } from 'vue'
import { onSignOut } from '@/tamsel/composables/on-sign-out'

/** The edit mode of a list of goods. What is selected outlives leaving the mode, and only `reset` forgets it. */
export function useSelection(loadedSpuIds: () => number[]) {
  const editMode = ref(false)
  /** In the order of their selection. */
  const spuIds = ref<number[]>([])

  const has = (spuId: number) => spuIds.value.includes(spuId)
  const selectAll = computed(() => spuIds.value.length > 0 && loadedSpuIds().every(has))

  function toggle(spuId: number) {
    spuIds.value = has(spuId) ? spuIds.value.filter(other => other !== spuId) : [...spuIds.value, spuId]
  }

  function toggleAll() {
    spuIds.value = selectAll.value ? [] : [...new Set(loadedSpuIds())]
  }

  function reset() {
    editMode.value = false
    spuIds.value = []
  }

  onSignOut(reset)

  return reactive({ editMode, spuIds, selectAll, has, toggle, toggleAll, reset })
}

export type Selection = ReturnType<typeof useSelection>
