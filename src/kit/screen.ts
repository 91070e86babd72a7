// In a window wider than a phone the app is a centred column. That column is "the screen" here, not the window.
import { onWatcherCleanup, type Ref, ref, watch, watchPostEffect } from 'vue'
import { defineEvent } from './events'
import { hostRuntime, type Rect } from './host'

/** The same cap as `--u` has in the tokens. */
const WIDEST_SCREEN = 480
const UNITS_PER_SCREEN = 750

/** What brings up the keyboard. */
export const TEXT_ENTRY = 'input:not([type="radio"], [type="checkbox"], [type="range"]), textarea, [contenteditable]'

export type { Rect }

/** What the keyboard leaves of the window. An iPhone's may also move it down the page. */
export const visibleBand = () => window.visualViewport ?? { offsetTop: 0, height: window.innerHeight }

const screenWidth = () => Math.min(window.innerWidth, WIDEST_SCREEN)

function safeAreaInsets() {
  const probe = document.createElement('div')
  const insets = ['top', 'right', 'bottom', 'left'].map(side => `env(safe-area-inset-${side})`)
  probe.style.cssText = `position: fixed; padding: ${insets.join(' ')}`
  document.body.append(probe)
  const { paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(probe)
  const px = (length: string) => Number.parseFloat(length) || 0
  const sides = { top: px(paddingTop), right: px(paddingRight), bottom: px(paddingBottom), left: px(paddingLeft) }
  probe.remove()
  return sides
}

export function getWindowInfo() {
  return {
    windowWidth: screenWidth(),
    windowHeight: window.innerHeight,
    /** The phone's whole screen, from whose edges its host counts. */
    hostWidth: window.innerWidth,
    pixelRatio: window.devicePixelRatio,
    statusBarHeight: hostRuntime()?.getStatusBarHeight() ?? 0,
    safeAreaInsets: safeAreaInsets(),
  }
}

/** Where a mini program's capsule lies, in px. No other platform has one. */
export const menuButtonRect = () => hostRuntime()?.getMenuButtonRect?.()

/** A length for inline styles, where the build cannot turn `20u` into one. */
export const units = (count: number) => `calc(${count} * var(--u))`

export const unitsToPx = (count: number) => (count * screenWidth()) / UNITS_PER_SCREEN

/** Where an element is, counted from the window's edges. A selector looks into the uppermost page. */
export function measure(target: Element | string | null | undefined): Rect | undefined {
  const element = typeof target === 'string' ? document.querySelector(`.page:not([inert]) ${target}`) : target
  return element?.isConnected ? element.getBoundingClientRect() : undefined
}

export const staysPut = (element: Element) => ['fixed', 'sticky'].includes(getComputedStyle(element).position)

/** The bar that is drawn at this point of the window, unless `content` is part of it. */
export function barAt(x: number, y: number, content: Element) {
  let hit = document.elementFromPoint(x, y)
  while (hit && !staysPut(hit)) hit = hit.parentElement
  return hit && !hit.contains(content) ? hit : undefined
}

/** Whether an element's upper or lower edge has scrolled under something that stays put, such as the tab bar. */
export function isUnderBar(element: Element) {
  const { left, width, top, bottom } = element.getBoundingClientRect()
  return [top + 1, bottom - 1].some(y => barAt(left + width / 2, y, element))
}

/** Whether the toast lies over an element. It takes no touches, so it is no bar. */
export function isUnderToast(element: Element) {
  const toast = document.querySelector('[role=status] > .v-toast')?.getBoundingClientRect()
  const { top, bottom } = element.getBoundingClientRect()
  return !!toast && toast.top < bottom && toast.bottom > top
}

/**
 * An element's size in px, kept up to date. It is known before the first frame, which costs the browser a layout; where
 * the styles have foretold it, that can wait.
 */
export function useSize(element: Readonly<Ref<HTMLElement | null>>, { isForetold = false } = {}) {
  const width = ref(0)
  const height = ref(0)
  watch(
    element,
    target => {
      if (!target) return
      const read = () => {
        width.value = target.offsetWidth
        height.value = target.offsetHeight
      }
      const observer = new ResizeObserver(read)
      observer.observe(target, { box: 'border-box' })
      onWatcherCleanup(() => observer.disconnect())
      if (!isForetold) read()
    },
    { flush: 'post' },
  )
  return { width, height }
}

/** Keeps a custom property of the element's page at the element's height, which follows the size of the text. */
export function tellPageHeight(
  element: Readonly<Ref<HTMLElement | null>>,
  property: `--${string}`,
  options?: { isForetold: boolean },
) {
  const { height } = useSize(element, options)
  watchPostEffect(() => {
    const page = element.value?.closest<HTMLElement>('.page')
    // Until it is measured, the styles' own guess holds.
    if (!page || !height.value) return
    page.style.setProperty(property, `${height.value}px`)
    onWatcherCleanup(() => page.style.removeProperty(property))
  })
}

export const prefersReducedMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches

const resized = defineEvent('window resize')
export const onWindowResize = resized.on

window.addEventListener('resize', () => resized.emit())
