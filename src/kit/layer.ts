import { onWatcherCleanup, type Ref, watch } from 'vue'

const FOCUSABLE = 'a[href], :is(button, input, textarea, select):enabled, [tabindex="0"]'

/** The open layers, the newest last. */
const layers = new Set<HTMLElement>()
/** Every element that has been lifted, with the `z-index` it had. */
const lifted = new Map<HTMLElement, string>()

/** Where the user is: in the newest layer of the uppermost page, or else in that page. */
export function activeRoot() {
  const page = document.querySelector<HTMLElement>('.page:not([inert])')
  return [...layers].reverse().find(layer => page?.contains(layer)) ?? page
}

/** A sticky or fixed parent stacks its children with itself, so it has to rise with the layer inside it. */
function stackingChain(layer: HTMLElement) {
  const chain = [layer]
  for (let parent = layer.parentElement; parent && !parent.matches('.page'); parent = parent.parentElement) {
    const { position, zIndex } = getComputedStyle(parent)
    if (zIndex !== 'auto' || position === 'sticky' || position === 'fixed') chain.push(parent)
  }
  return chain
}

function restack() {
  for (const [element, zIndex] of lifted) element.style.zIndex = zIndex
  lifted.clear()
  for (const [height, layer] of [...layers].entries()) {
    for (const element of stackingChain(layer)) {
      if (!lifted.has(element)) lifted.set(element, element.style.zIndex)
      element.style.zIndex = `calc(var(--z-sheet) + ${height})`
    }
  }
}

function keepTabInside(layer: HTMLElement, event: KeyboardEvent) {
  if (event.key !== 'Tab') return
  event.stopPropagation()
  const stops = [...layer.querySelectorAll<HTMLElement>(FOCUSABLE)]
  if (event.shiftKey) stops.reverse()
  const isOnLayerItself = event.target === layer
  if (!isOnLayerItself && event.target !== stops.at(-1)) return
  event.preventDefault()
  stops[0]?.focus()
}

/**
 * While the element is drawn it lies over its page and over the layers opened before it, and holds the focus,
 * which afterwards returns to where it was. The element needs `tabindex="-1"`.
 */
export function useLayer(element: Readonly<Ref<HTMLElement | null>>) {
  watch(
    element,
    layer => {
      if (!layer) return
      const opener = document.activeElement
      layers.add(layer)
      restack()
      layer.addEventListener('keydown', event => keepTabInside(layer, event))
      if (!layer.contains(opener)) layer.focus({ preventScroll: true })

      onWatcherCleanup(() => {
        const { zIndex } = layer.style
        layers.delete(layer)
        restack()
        // It is still seen while it fades out.
        layer.style.zIndex = zIndex
        // A field would bring the keyboard back unasked.
        if (opener instanceof HTMLElement && !opener.matches('input, textarea')) opener.focus({ preventScroll: true })
      })
    },
    { flush: 'post' },
  )
}
