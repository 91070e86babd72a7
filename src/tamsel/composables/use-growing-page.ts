import { computed, ref, watch } from 'vue'
import { afterNextPaint } from '@/kit/app'
import { onPageScroll, usePage } from '@/kit/pages'

const STEP = 20
/** Two or three screens, so that even a quick swipe seldom meets the end. */
const AHEAD_PX = 2000

/**
 * For a page that ends with a long list, all of which has come at once. Answers the rows to draw: the first ones, and
 * more as the user scrolls towards their end.
 */
export function useGrowingPage<Row>(list: () => readonly Row[] | undefined) {
  const page = usePage()
  const rows = computed(() => list() ?? [])
  const drawn = ref(STEP)

  function growNearEnd() {
    const { scrollTop = 0, clientHeight = 0, scrollHeight = 0 } = page.scroller ?? {}
    const isNearEnd = scrollTop + clientHeight > scrollHeight - AHEAD_PX
    if (isNearEnd && drawn.value < rows.value.length) drawn.value += STEP
  }

  onPageScroll(growNearEnd)
  // Where the first rows don't fill a tall window, there is nothing to scroll.
  watch([() => rows.value.length, drawn], () => afterNextPaint().then(growNearEnd))
  return computed(() => rows.value.slice(0, drawn.value))
}
