// The phone's status and navigation bars follow the page on screen.

import { isOpaqueHexColor, type SystemBarsStyle, setSystemBars } from '@/kit/host/system-bars'
import { currentPage, type Page, splitAddress } from '@/kit/pages'
import { LOGIN_PAGE } from '@/tamsel/router/paths'

const LIGHT_PAGE_SYSTEM_BARS = { darkIcons: true, statusBarColor: '#ffffff', navigationBarColor: '#ffffff' }
const DARK_PAGE_SYSTEM_BARS = { darkIcons: false, statusBarColor: '#00000000', navigationBarColor: '#000000' }
const LOWEST_LIGHT_LUMA = 160

/** The routes that are not light until a frame says otherwise. */
const ROUTE_SYSTEM_BARS: Record<string, SystemBarsStyle> = {
  [LOGIN_PAGE]: DARK_PAGE_SYSTEM_BARS,
  '/pages/public/webview': DARK_PAGE_SYSTEM_BARS,
}

/** What a page's frame last worked out, by route. */
const pageSystemBarsCache = new Map<string, SystemBarsStyle>()

interface PageTop {
  navbar?: 'normal' | 'inner' | 'none'
  navbarBackgroundColor?: string
}

const currentPageRoute = () => currentPage()?.path ?? ''

/** Only "#rrggbb" can count as dark. */
export function isDarkColor(color: string) {
  if (!isOpaqueHexColor(color)) return false
  const channel = (start: number) => Number.parseInt(color.slice(start, start + 2), 16)
  return (299 * channel(1) + 587 * channel(3) + 114 * channel(5)) / 1000 < LOWEST_LIGHT_LUMA
}

export function routeSystemBarsStyle(route: string) {
  const [path] = splitAddress(route)
  return ROUTE_SYSTEM_BARS[path.replace(/^\/?/, '/')] ?? LIGHT_PAGE_SYSTEM_BARS
}

export function pageSystemBarsStyle({ navbar = 'normal', navbarBackgroundColor: color }: PageTop): SystemBarsStyle {
  const runsUnderStatusBar = navbar === 'inner' || (navbar === 'none' && !color)
  if (runsUnderStatusBar) return DARK_PAGE_SYSTEM_BARS
  if (!color) return LIGHT_PAGE_SYSTEM_BARS
  return { ...(isDarkColor(color) ? DARK_PAGE_SYSTEM_BARS : LIGHT_PAGE_SYSTEM_BARS), statusBarColor: color }
}

export function applySystemBars(style: SystemBarsStyle) {
  try {
    setSystemBars(style)
  } catch (error) {
    console.warn('[System Bars] 原生系统栏样式恢复失败', error)
  }
}

/** A frame that mounts while its page is covered names its route, and its style waits for the page's return. */
export function applyPageSystemBars(top: PageTop, route = currentPageRoute()) {
  if (!route) return
  pageSystemBarsCache.set(route, pageSystemBarsStyle(top))
  if (route === currentPageRoute()) restoreSystemBars()
}

/** For a page that has yet to draw itself: what its line in the page manifest promises. */
function promisedSystemBarsStyle({ path, style: { backdrop, barColor } }: Page) {
  if (backdrop === 'band') return DARK_PAGE_SYSTEM_BARS
  return barColor ? pageSystemBarsStyle({ navbarBackgroundColor: barColor }) : routeSystemBarsStyle(path)
}

export function restoreSystemBars() {
  const page = currentPage()
  if (!page) return applySystemBars(LIGHT_PAGE_SYSTEM_BARS)
  if (page.style.isDark) return applySystemBars(DARK_PAGE_SYSTEM_BARS)
  applySystemBars(pageSystemBarsCache.get(page.path) ?? promisedSystemBarsStyle(page))
}
