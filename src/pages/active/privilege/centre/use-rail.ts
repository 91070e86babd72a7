import { type Ref, ref, watch } from 'vue'
import { prefersReducedMotion } from '@/kit/screen'
import { useTimer } from '@/tamsel/composables/use-timer'
import { sectionAt } from './catalogue'

/** The sections that the pane passes on its way to a tapped one must not take the highlight. */
const MUTE_MS = 520

type Scroller = Readonly<Ref<HTMLElement | null>>

const marksIn = (scroller: Scroller) =>
  [...(scroller.value?.querySelectorAll<HTMLElement>('[data-key]') ?? [])].map(
    ({ dataset, offsetTop, offsetHeight }) => ({
      key: dataset.key ?? '',
      top: offsetTop,
      middle: offsetTop + offsetHeight / 2,
    }),
  )

const markOf = (scroller: Scroller, key: string) => marksIn(scroller).find(mark => mark.key === key)

const scroll = (scroller: Scroller, top: number) =>
  scroller.value?.scrollTo({ top, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })

/** Lets the rail and the pane follow each other. The items of both carry their category's key as `data-key`. */
export function useRail(rail: Scroller, pane: Scroller) {
  const activeCategory = ref('')
  const mute = useTimer()
  let isMuted = false

  function selectRightsCategory(key: string) {
    activeCategory.value = key
    isMuted = true
    mute.after(MUTE_MS, () => {
      isMuted = false
    })
    const section = markOf(pane, key)
    if (section) scroll(pane, section.top)
  }

  function spyRightsSections() {
    const reached = !isMuted && sectionAt(marksIn(pane), pane.value?.scrollTop ?? 0)
    if (reached) activeCategory.value = reached.key
  }

  function revealOnRail(key: string) {
    const item = markOf(rail, key)
    if (item && rail.value) scroll(rail, item.middle - rail.value.clientHeight / 2)
  }

  watch(activeCategory, revealOnRail, { flush: 'post' })

  return { activeCategory, selectRightsCategory, spyRightsSections }
}
