import { computed, ref, watch } from 'vue'
import { afterNextPaint } from '@/kit/app'
import { onPageScroll, usePage } from '@/kit/pages'

const STEP = 20
/** Two or three screens, so that even a quick swipe seldom meets the end. */
const AHEAD_PX = 2000

/**
 * How many rows of a long list to draw. It grows as long as `pxAhead`, what is drawn beyond the screen's edge, is little:
 * call `growNearEnd` when the user scrolls.
 */
export function useGrowingCount(count: () => number, pxAhead: () => number) {
  const drawn = ref(STEP)

  function growNearEnd() {
    if (drawn.value < count() && pxAhead() < AHEAD_PX) drawn.value += STEP
  }

  // Where the first rows don't fill a tall window, there is nothing to scroll.
  watch([count, drawn], () => afterNextPaint().then(growNearEnd), { immediate: true })
  return { drawn, growNearEnd }
}

/**
 * For a page that ends with a long list, all of which has come at once. Answers the rows to draw: the first ones, and
 * more as the user scrolls towards their end.
 */
export function useGrowingPage<Row>(list: () => readonly Row[] | undefined) {
  const page = usePage()
  const rows = computed(() => list() ?? [])

  function pxAhead() {
    const { scrollTop = 0, clientHeight = 0, scrollHeight = 0 } = page.scroller ?? {}
    return scrollHeight - clientHeight - scrollTop
  }

  const { drawn, growNearEnd } = useGrowingCount(() => rows.value.length, pxAhead)
  onPageScroll(growNearEnd)
  return computed(() => rows.value.slice(0, drawn.value))
}
