import { nextTick, onMounted, reactive, readonly, ref } from 'vue'
import { whenIdle } from '@/kit/idle'
import { latestOnly } from '@/tamsel/helper/async'

export const ACTIVITY_TABS = ['game', 'center', 'account'] as const

export type ActivityTab = (typeof ACTIVITY_TABS)[number]

export const normalizeActivityTab = (value: unknown) => ACTIVITY_TABS.find(tab => tab === value) ?? 'game'

/**
 * Which tab is selected, and which panels exist: the first one at once. The others bring some thirty pictures, so they
 * follow when the first has all of its own.
 */
export function useActivityTabs(initialTab: unknown) {
  const activeTab = ref(normalizeActivityTab(initialTab))
  const created = reactive(new Set([activeTab.value]))
  const selections = latestOnly()

  async function select(value: unknown) {
    const tab = normalizeActivityTab(value)
    const isLatest = selections.begin()
    if (!created.has(tab)) {
      created.add(tab)
      await nextTick()
    }
    if (isLatest()) activeTab.value = tab
  }

  function createAll() {
    for (const tab of ACTIVITY_TABS) created.add(tab)
  }

  onMounted(() => whenIdle().then(createAll))

  return { activeTab: readonly(activeTab), created: readonly(created), select }
}
