import { ref, watch } from 'vue'
import { messages } from './state'

const LOOK_EVERY_MS = 100
const MODEST_LOOKS = 6
/** Grey shapes, but not those of an ad, and a button with its spinner. */
const SIGNS_OF_WORK = '.page:not([inert]) :is(.v-bone, .busy):not(aside *)'

function isInSight(element: Element) {
  const { top, bottom, width } = element.getBoundingClientRect()
  return width > 0 && bottom > 0 && top < innerHeight
}

/**
 * Whether the loading indicator is to be seen yet: a quick answer needs none, it would only flicker. A modest one waits
 * longer, and gives way to a page that shows by itself that it is at work.
 */
export function useIndicator() {
  const isDue = ref(false)
  let looks = 0
  let looking: ReturnType<typeof setInterval> | undefined

  function look() {
    looks++
    isDue.value =
      !messages.loading.isModest ||
      (looks >= MODEST_LOOKS && ![...document.querySelectorAll(SIGNS_OF_WORK)].some(isInSight))
  }

  watch(
    () => messages.loading.count > 0,
    isLoading => {
      clearInterval(looking)
      looks = 0
      isDue.value = false
      if (isLoading) looking = setInterval(look, LOOK_EVERY_MS)
    },
    { immediate: true },
  )
  return isDue
}
