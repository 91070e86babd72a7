import { computed, ref, watch } from 'vue'
import { usePage } from '@/kit/pages'

/**
 * For an app-wide popup, of which every page carries a copy: only the uppermost page's is open. `isNeeded` turns true
 * at its first opening and stays so, which lets its code load late and the popup slide out before it goes.
 */
export function useFramePopup(isAskedFor: () => boolean) {
  const page = usePage()
  const isOpen = computed(() => page.isTop && isAskedFor())
  const isNeeded = ref(isOpen.value)
  watch(isOpen, () => (isNeeded.value = true), { once: true })
  return { isOpen, isNeeded }
}
