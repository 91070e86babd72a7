import { inject, onMounted, onUnmounted, onWatcherCleanup, watch } from 'vue'
import { handoverTo } from './handovers'
import { PAGE, type PageHooks, runHook } from './page'

/** The page that the calling component is part of. */
export function usePage() {
  const page = inject(PAGE)
  if (!page) throw new Error('Page hooks work only inside a page')
  return page
}

/** The page's query, decoded once. Anybody can write an address, so every key may be missing. */
export const usePageQuery = <Keys extends Record<string, string> = Record<string, string>>() =>
  usePage().query as Partial<Keys>

/** What the opener has handed over. Nothing for a page that a link or a reload has opened, and for the next member. */
export const usePageHandover = <Handover>() => handoverTo(usePage()) as Handover | undefined

function defineHook<Name extends keyof PageHooks>(name: Name) {
  return (hook: PageHooks[Name]) => {
    const page = usePage()
    const hooks = (page.hooks[name] ?? new Set()) as Set<PageHooks[Name]>
    Object.assign(page.hooks, { [name]: hooks.add(hook) })
    onUnmounted(() => hooks.delete(hook))

    // A component that appears later has missed the page's first round, and gets it now.
    const passed: Partial<Record<keyof PageHooks, boolean>> = {
      onLoad: page.isLoaded,
      onShow: page.isShown,
      onReady: page.isReady,
    }
    const input = name === 'onLoad' ? [page.query] : []
    if (passed[name]) onMounted(() => runHook(page, () => Reflect.apply(hook, undefined, input)))
  }
}

export const onLoad = defineHook('onLoad')
export const onShow = defineHook('onShow')
export const onReady = defineHook('onReady')
export const onHide = defineHook('onHide')
export const onUnload = defineHook('onUnload')
export const onPageScroll = defineHook('onPageScroll')
export const onReachBottom = defineHook('onReachBottom')
export const onPullDownRefresh = defineHook('onPullDownRefresh')
export const onBackPress = defineHook('onBackPress')

/** While a popup is open, the system's back key closes it instead of the page. */
export function closeOnBack(isOpen: () => boolean, close: () => void) {
  const { closers } = usePage()
  watch(
    isOpen,
    open => {
      if (!open) return
      closers.add(close)
      onWatcherCleanup(() => closers.delete(close))
    },
    { immediate: true },
  )
}
