import { type Component, type InjectionKey, shallowReactive } from 'vue'
import type { ScanAnswer } from '../scanner/types'
import { reportPageError } from './boundary'
import { parseQuery, type Query, splitAddress } from './query'

export interface PageHooks {
  onLoad(query: Query): unknown
  onShow(): unknown
  onReady(): unknown
  onHide(): unknown
  onUnload(): unknown
  onPageScroll(position: { scrollTop: number }): unknown
  onReachBottom(): unknown
  /** The indicator turns until `stopPullDownRefresh`. */
  onPullDownRefresh(): unknown
  /** `from` is "backbutton" for the system's key, "navigateBack" for the app's own way back. True keeps the page. */
  onBackPress(press: { from: 'backbutton' | 'navigateBack' }): unknown
}

/** The window that a page is drawn in. */
export interface PageWindowStyle {
  title: string
  backgroundColor: string
  enablePullDownRefresh?: boolean
  /** The page does not scroll; only areas inside it do. */
  disableScroll?: boolean
  /** "default" asks for the system's navigation bar; every other page draws its own. */
  navigationStyle?: 'custom' | 'default'
  softinputMode?: 'adjustResize'
  /** What the page's own bar says at first, when that is not the window's title. Its frame says the same. */
  heading?: string
  /** That bar's colour, or the band's; the colour of what lies behind it when absent. */
  barColor?: string
  /** What lies behind that bar; the plain ground when absent. */
  backdrop?: 'sky' | 'band' | 'dusk'
  animationType?: 'none'
  isTabBar?: boolean
  /** The dark theme, from the first frame on: for the page, the messages over it and the status bar. */
  isDark?: boolean
}

export interface PageDefinition {
  style: PageWindowStyle
  load(): Promise<{ default: Component }>
}

/** A place in the stack. It outlives its page, which is rebuilt after a reload or when it lay too deep. */
export interface StackEntry {
  id: string
  url: string
  /** Whoever opened the page answers for its query. No address can say so: anybody can write one. */
  isTrusted?: boolean
}

export interface Page extends StackEntry {
  /** Tells this page from an earlier one of the same entry. */
  key: symbol
  /** With the leading "/", without the query. */
  path: string
  query: Query
  style: PageWindowStyle
  /** Its code. While that is on the way, the window shows the page's frame. */
  component?: Component
  depth: number
  /** Whether it is the uppermost page. Reactive, like the fields below. */
  isTop: boolean
  /** Hidden behind the uppermost page; not yet while that one slides in. */
  isCovered: boolean
  /** Uppermost, with the app in the foreground: true from `onShow` to `onHide` or `onUnload`. */
  isShown: boolean
  /** From `onLoad` on, which comes before any of the page's components is set up. */
  isLoaded: boolean
  isReady: boolean
  isRefreshing: boolean
  /** Its code has thrown, or did not come. The window offers a retry in its place, and starts anew when this is cleared. */
  hasThrown: boolean
  scroller: HTMLElement | undefined
  hooks: { [Name in keyof PageHooks]?: Set<PageHooks[Name]> }
  /** Closers of the page's open popups, the newest last. The back key takes these first. */
  closers: Set<() => void>
  /** The pictures that `previewImage` shows over it. */
  preview?: { urls: string[]; start: number }
  /** Set while the scanning screen of `scanCode` lies over it. */
  answerScan?: (answer: ScanAnswer) => void
}

export const PAGE: InjectionKey<Page> = Symbol('page')

export function createPage(entry: StackEntry, style: PageWindowStyle, component?: Component): Page {
  const [path, queryText] = splitAddress(entry.url)
  return shallowReactive({
    ...entry,
    key: Symbol(entry.url),
    path,
    query: parseQuery(queryText),
    style,
    component,
    depth: 0,
    isTop: false,
    isCovered: false,
    isShown: false,
    isLoaded: false,
    isReady: false,
    isRefreshing: false,
    hasThrown: false,
    scroller: undefined,
    hooks: {},
    closers: shallowReactive(new Set<() => void>()),
  })
}

/** A hook that fails is its page's own trouble: the other hooks and the navigation go on. */
export function runHook(page: Page, hook: () => unknown) {
  const report = (error: unknown) => reportPageError(page, error)
  try {
    const result = hook()
    if (result instanceof Promise) result.catch(report)
    return result
  } catch (error) {
    return report(error)
  }
}

export function fire<Name extends keyof PageHooks>(page: Page, name: Name, ...input: Parameters<PageHooks[Name]>) {
  const hooks: Iterable<PageHooks[Name]> = page.hooks[name] ?? []
  return [...hooks].map(hook => runHook(page, () => Reflect.apply(hook, undefined, input)))
}
