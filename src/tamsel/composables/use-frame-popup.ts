import { type Component, computed, ref, watchEffect } from 'vue'
import { usePage } from '@/kit/pages'
import { lazyPopup } from '@/kit/pages/lazy-popup'

/**
 * For an app-wide popup, of which every page carries a copy: only the uppermost page's is open. `isNeeded` turns true
 * at its first opening and stays so, which lets its code load late and the popup slide out before it goes.
 */
export function useFramePopup<Popup extends Component>(
  load: () => Promise<{ default: Popup }>,
  { isAskedFor, close }: { isAskedFor: () => boolean; close: () => void },
) {
  const page = usePage()
  const isOpen = computed(() => page.isTop && isAskedFor())
  const isNeeded = ref(false)

  const Popup = lazyPopup(load, () => {
    if (isOpen.value) close()
    isNeeded.value = false
  })

  watchEffect(() => {
    if (isOpen.value) isNeeded.value = true
  })

  return { Popup, isOpen, isNeeded }
}
