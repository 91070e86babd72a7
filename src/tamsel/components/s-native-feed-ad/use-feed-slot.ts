import { computed, nextTick, onScopeDispose, type ShallowRef, shallowRef, watch } from 'vue'
import { isKeyboardOpen, onKeyboardHeightChange } from '@/kit/keyboard'
import { hasOpenPopup, usePage } from '@/kit/pages'
import { getWindowInfo, isUnderBar, isUnderToast, measure, onWindowResize } from '@/kit/screen'
import { useTimer } from '@/tamsel/composables/use-timer'
import { sleep } from '@/tamsel/helper/async'
import { createFeedAdController, type FeedAdSnapshot } from '@/tamsel/platform/native-feed-ad/controller'
import { feedAdGeometry, measureFeedSlot } from '@/tamsel/platform/native-feed-ad/geometry'
import type { NativeFeedStateEvent } from '@/tamsel/platform/native-feed-ad/host-view'
import {
  buildNativeFeedPlacementRequest,
  type EnabledFeedPlacement,
  loadNativeFeedPlacement,
} from '@/tamsel/platform/native-feed-ad/placement'
import { useModalStore } from '@/tamsel/stores/modal'

const TICK_MS = 120

export interface FeedSlotProps {
  position: 'TOP' | 'BOTTOM'
  /** The share of the usable width, 0.6 to 1. */
  widthRatio?: number
  /** Pins the slot to the foot of the window instead of the page's flow. */
  fixedAboveTabbar?: boolean
}

/** Keeps the host's view over `box` for as long as the page is shown. A slot without an ad runs no timer. */
export function useFeedSlot(
  props: FeedSlotProps,
  box: Readonly<ShallowRef<HTMLElement | null>>,
  onStateChange: (event: NativeFeedStateEvent) => void,
) {
  const page = usePage()
  const modal = useModalStore()
  const ticker = useTimer()

  const snapshot = shallowRef<FeedAdSnapshot>()
  const resizes = shallowRef(0)
  const footBars = shallowRef(0)
  let revision = 0

  // Reading the window forces a layout, so it happens only for a slot with an ad, and again only after a resize.
  const windowInfo = computed(() => ({ ...getWindowInfo(), resizes: resizes.value }))
  const sizeOf = (placement: EnabledFeedPlacement) =>
    feedAdGeometry(placement, windowInfo.value.windowWidth, props.widthRatio)

  /** The host draws above everything in the app, so the ad must give way by itself. */
  const isSuspended = () => modal.isAnyOpen || hasOpenPopup(page) || isKeyboardOpen()

  function measureFootBars(slot: HTMLElement) {
    const { windowHeight } = windowInfo.value
    const bars = [...(slot.closest('.s-layout')?.querySelectorAll('.v-foot, .su-fixed > .at-foot') ?? [])]
    const heights = bars.map(measure).map(rect => (rect?.height ? windowHeight - rect.top : 0))
    return Math.ceil(Math.max(0, ...heights))
  }

  /** Null while the ad may not be seen. */
  function locate() {
    if (!box.value || isSuspended() || isUnderToast(box.value)) return null
    footBars.value = measureFootBars(box.value)
    if (!props.fixedAboveTabbar && isUnderBar(box.value)) return null
    const geometry = measureFeedSlot(measure(box.value), windowInfo.value, revision + 1)
    if (geometry) revision = geometry.revision
    return geometry
  }

  async function waitUntilInSight(isCurrent: () => boolean) {
    await nextTick()
    while (isCurrent()) {
      const geometry = locate()
      if (geometry) return geometry
      await sleep(TICK_MS)
    }
    return null
  }

  const controller = createFeedAdController({
    resolvePlacement: loadNativeFeedPlacement,
    canDraw: placement => sizeOf(placement) !== null,
    waitUntilInSight,
    onStateChange,
    shouldReloadFeed: () => !isSuspended(),
    onSnapshot(next) {
      snapshot.value = next
      if (next?.view) ticker.every(TICK_MS, tick)
      else ticker.stop()
    },
  })

  function tick() {
    snapshot.value?.view?.place(locate())
  }

  async function refresh() {
    const query = page.isShown && buildNativeFeedPlacementRequest({ pageRoute: page.path, position: props.position })
    if (!query) return controller.unload()
    revision = 0
    await controller.load(query)
  }

  watch(() => page.isShown, refresh, { immediate: true })
  watch([() => modal.isAnyOpen, resizes], tick, { flush: 'post' })
  onWindowResize(() => resizes.value++)
  onKeyboardHeightChange(tick)
  onScopeDispose(controller.unload)

  return {
    /** Null while the slot takes no room. */
    size: computed(() => (snapshot.value ? sizeOf(snapshot.value.placement) : null)),
    isLoading: computed(() => snapshot.value?.phase === 'loading'),
    /** How far up the page's own bars reach from the foot of the window, in px. */
    footBars,
    refresh,
  }
}
