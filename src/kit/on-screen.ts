import { onWatcherCleanup, type Ref, ref, watch } from 'vue'

const sightings = new WeakMap<Element, Ref<boolean>>()
let lookout: IntersectionObserver | undefined

function report(entries: IntersectionObserverEntry[]) {
  for (const { target, isIntersecting } of entries) {
    const isOnScreen = sightings.get(target)
    if (isOnScreen) isOnScreen.value = isIntersecting
  }
}

/** Whether any of the element is scrolled into view. One observer serves all who ask. */
export function useOnScreen(element: Readonly<Ref<HTMLElement | null>>) {
  const isOnScreen = ref(false)
  watch(
    element,
    target => {
      if (!target) return
      sightings.set(target, isOnScreen)
      lookout ??= new IntersectionObserver(report)
      lookout.observe(target)
      onWatcherCleanup(() => lookout?.unobserve(target))
    },
    { flush: 'post' },
  )
  return isOnScreen
}
