import Panzoom, { type CurrentValues } from '@panzoom/panzoom'
import { onWatcherCleanup, type Ref, reactive, readonly, watch } from 'vue'
import { prefersReducedMotion } from '../screen'
import { type Glide, glideOn, isAtRest, type Range } from './glide'

/** How far a finger may stray, in px, for a press to remain a tap. */
const TAP_SLACK = 8
/** The speed of a flick is that of its last moments. */
const FLICK_MS = 80
/** A press that stops a glide this fast (px a millisecond) is no tap. */
const CATCHING_SPEED = 0.15
/** The view may leave its area, but comes back until this many px of it show. */
const KEPT_IN_SIGHT = 180
const LONGEST_FRAME_MS = 50

/** How far the view's upper left corner has moved from where it lies at rest, in px, and its zoom. */
export interface PanZoomView {
  x: number
  y: number
  scale: number
}

interface ZoomLimits {
  minScale: number
  maxScale: number
}

const STILL = { x: 0, y: 0 }

function speedOf(trail: PointerEvent[], now: number) {
  const recent = trail.filter(({ timeStamp }) => now - timeStamp < FLICK_MS)
  const [first, last] = [recent[0], recent.at(-1)]
  const ms = first && last ? last.timeStamp - first.timeStamp : 0
  if (!first || !last || ms === 0) return STILL
  return { x: (last.clientX - first.clientX) / ms, y: (last.clientY - first.clientY) / ms }
}

const sightRange = (start: number, length: number, room: number): Range => {
  const kept = Math.min(KEPT_IN_SIGHT, length, room)
  return [kept - length - start, room - kept - start]
}

function attach(element: HTMLElement, area: HTMLElement, limits: ZoomLimits, view: PanZoomView, signal: AbortSignal) {
  const panzoom = Panzoom(element, { ...limits, canvas: true, cursor: 'grab', step: 0.6 })
  const fingers = new Set<number>()
  let press: { start: PointerEvent; trail: PointerEvent[]; isPinch: boolean } | undefined
  let isTap = true
  let glideSpeed = 0
  let frame = 0

  // The library zooms about the element's middle and counts its offsets before the zoom.
  const drift = (length: number, scale: number) => (length * (1 - scale)) / 2
  const viewOf = ({ x, y, scale }: CurrentValues) => ({
    x: x * scale + drift(element.offsetWidth, scale),
    y: y * scale + drift(element.offsetHeight, scale),
    scale,
  })
  const currentView = () => viewOf({ ...panzoom.getPan(), scale: panzoom.getScale() })

  function moveTo(x: number, y: number) {
    const scale = panzoom.getScale()
    panzoom.pan((x - drift(element.offsetWidth, scale)) / scale, (y - drift(element.offsetHeight, scale)) / scale)
  }

  function glide(speed: typeof STILL) {
    const { x, y, scale } = currentView()
    const across = sightRange(element.offsetLeft, element.offsetWidth * scale, area.clientWidth)
    const down = sightRange(element.offsetTop, element.offsetHeight * scale, area.clientHeight)

    function step(sideways: Glide, upright: Glide, since: number) {
      moveTo(sideways.position, upright.position)
      glideSpeed = Math.hypot(sideways.speed, upright.speed)
      if (isAtRest(sideways, across) && isAtRest(upright, down)) return
      frame = requestAnimationFrame(() => {
        const now = performance.now()
        const ms = Math.min(now - since, LONGEST_FRAME_MS)
        step(glideOn(sideways, across, ms), glideOn(upright, down, ms), now)
      })
    }
    cancelAnimationFrame(frame)
    step({ position: x, speed: speed.x }, { position: y, speed: speed.y }, performance.now())
  }

  function grab(event: PointerEvent) {
    cancelAnimationFrame(frame)
    fingers.add(event.pointerId)
    isTap = fingers.size === 1 && glideSpeed < CATCHING_SPEED
    press = { start: event, trail: [], isPinch: fingers.size > 1 }
    glideSpeed = 0
  }

  function follow(event: PointerEvent) {
    if (!press || !fingers.has(event.pointerId)) return
    isTap &&= Math.hypot(event.clientX - press.start.clientX, event.clientY - press.start.clientY) <= TAP_SLACK
    press.trail = [...press.trail.slice(-20), event]
  }

  function release(event: PointerEvent) {
    if (!fingers.delete(event.pointerId) || fingers.size > 0 || !press) return
    const isFlick = !isTap && !press.isPinch && !prefersReducedMotion()
    glide(isFlick ? speedOf(press.trail, event.timeStamp) : STILL)
    press = undefined
  }

  function stopClickAfterDrag(event: MouseEvent) {
    const isByKeyboard = event.detail === 0
    if (!isTap && !isByKeyboard) event.stopPropagation()
  }

  function zoomWithWheel(event: WheelEvent) {
    cancelAnimationFrame(frame)
    panzoom.zoomWithWheel(event, { step: 0.3 })
  }

  /** The browser scrolls the area to what gets the focus. As a pan, that move is reported like any other. */
  function panInsteadOfScrolling() {
    const { x, y } = currentView()
    moveTo(x - area.scrollLeft, y - area.scrollTop)
    area.scrollTo(0, 0)
  }

  const report = (event: Event) => Object.assign(view, viewOf((event as CustomEvent<CurrentValues>).detail))

  element.addEventListener('panzoomchange', report, { signal })
  area.addEventListener('pointerdown', grab, { signal })
  area.addEventListener('click', stopClickAfterDrag, { signal, capture: true })
  area.addEventListener('wheel', zoomWithWheel, { signal, passive: false })
  area.addEventListener('scroll', panInsteadOfScrolling, { signal })
  window.addEventListener('pointermove', follow, { signal })
  window.addEventListener('pointerup', release, { signal })
  window.addEventListener('pointercancel', release, { signal })
  signal.addEventListener('abort', () => {
    cancelAnimationFrame(frame)
    panzoom.destroy()
  })
}

/**
 * Lets fingers or a mouse pan an element within its positioned parent, with inertia, and zoom it by pinch or wheel.
 * A drag is no click on what is inside. Read the view it answers in a small component: it changes with every frame.
 */
export function usePanZoom(target: Readonly<Ref<HTMLElement | null>>, limits: ZoomLimits) {
  const view = reactive<PanZoomView>({ x: 0, y: 0, scale: 1 })
  watch(
    target,
    element => {
      if (!element?.parentElement) return
      const listening = new AbortController()
      attach(element, element.parentElement, limits, view, listening.signal)
      onWatcherCleanup(() => listening.abort())
    },
    { flush: 'post' },
  )
  return readonly(view)
}
