import { readonly, ref } from 'vue'
import { onPageScroll, usePage } from '@/kit/pages'

/** Whether the page has scrolled at least this many px. Whoever draws it is redrawn only when the answer changes. */
export function useScrolledPast(distance: number) {
  const isPast = ref((usePage().scroller?.scrollTop ?? 0) >= distance)
  onPageScroll(({ scrollTop }) => {
    isPast.value = scrollTop >= distance
  })
  return readonly(isPast)
}
