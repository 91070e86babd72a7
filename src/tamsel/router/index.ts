import {
  currentPage,
  getCurrentPages,
  navigateBack,
  navigateTo,
  type Opening,
  redirectTo,
  reLaunch,
  reportFailedMove,
  safeDecodeURIComponent,
  switchTab,
} from '@/kit/pages'
import { isReviewAllowedTarget, mallReviewMode } from '@/tamsel/config/mall-review'
import { withQuery } from '@/tamsel/helper/query'
import { toast } from '@/tamsel/helper/toast'
import { useAppStore } from '@/tamsel/stores/app'
import { showAuthModal, showShareModal } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { goLogin, loginPageUrl } from './login'
import { parseModuleTarget } from './module-target'
import { AI_HOME_PAGE, ERROR_PAGE, TAB_PAGES } from './paths'
import { routeTable } from './routes'
import { isWecomServiceLink, openWecomService } from './wecom'

/** A page path with or without a query, "module:<id>", a link, "action:<name>", or a page as a record. */
export type RouteTarget = string | { url: string; params?: object }

interface GoOptions extends Opening {
  /** Replace the current page instead of opening one over it. */
  redirect?: boolean
}

const AI_MODULE = 'aigc'

/** A value ends at a second "=": "x=a=b" hands over "a". */
function tabParams(queryText: string) {
  const pairs = queryText.split('&').filter(Boolean)
  return Object.fromEntries(
    pairs
      .map(pair => pair.split('='))
      .map(([key = '', value = '']) => [safeDecodeURIComponent(key), safeDecodeURIComponent(value)]),
  )
}

function openRoute(path: string, url: string, { redirect, ...opening }: GoOptions) {
  const route = routeTable.get(path)
  if (!route) return console.log(`%c跳转路径参数错误<${path || 'EMPTY'}>`, 'color:red;background:yellow')
  if (route.meta?.auth && !useUserStore().isLogin) return showAuthModal()

  const isTab = TAB_PAGES.includes(path)
  // A tab page takes no query. An empty one is handed over too: it clears what an earlier visit left.
  if (isTab) useAppStore().setParamsForTabbar(tabParams(url.slice(path.length + 1)))
  const open = redirect ? redirectTo : navigateTo
  const move = isTab ? switchTab(url) : open(url, opening)
  move.catch(reportFailedMove)
}

async function openInHost(moduleId: string) {
  const { openNativeModule } = await import('@/tamsel/platform/native-host/module')
  const answer = await openNativeModule(moduleId, {}, useUserStore().syncSessionToNative)
  if (!answer?.ok) toast(answer?.message || '该功能仅支持Voltara App')
}

function openModule(moduleId: string, options: GoOptions) {
  if (!useUserStore().isLogin) return goLogin(loginPageUrl(`module:${moduleId}`))
  if (moduleId === AI_MODULE) return go(AI_HOME_PAGE, {}, options)
  openInHost(moduleId).catch(reportFailedMove)
}

function openLink(link: string, query: object, options: GoOptions) {
  if (isWecomServiceLink(link)) openWecomService(link, () => toast('无法打开微信，请稍后重试'))
  else go('/pages/public/webview', { url: link, ...query }, options)
}

function runAction(target: string) {
  if (target.split(':')[1] === 'showShareModal') showShareModal()
}

/** The one place where a target becomes a page, a tab, a web view, a native module, a chat or an action. */
export function go(target: RouteTarget, query: object = {}, options: GoOptions = {}): void {
  if (mallReviewMode.value && !isReviewAllowedTarget(typeof target === 'string' ? target : target.url)) {
    toast('商城提审版暂不提供该功能')
  } else if (typeof target !== 'string') {
    openRoute(target.url, withQuery(target.url, target.params ?? {}), options)
  } else if (parseModuleTarget(target)) {
    openModule(parseModuleTarget(target), options)
  } else if (target.startsWith('http')) {
    openLink(target, query, options)
  } else if (target.startsWith('action:')) {
    runAction(target)
  } else {
    const [path = '', queryText] = target.split('?')
    openRoute(path, withQuery(queryText ? `${path}?${queryText}` : path, query), options)
  }
}

/**
 * `go` for what the operator has set up: an entry, a game, a block's link. In the App only such a web page stands in our
 * own frame, and can send us messages. What anybody else may have written takes `go`.
 */
export const openEntry = (target: string) => go(target, {}, { isTrusted: true })

/**
 * Opens one of the app's own pages, for callers that know it and let it meet a visitor by itself. A target that comes
 * from outside, that needs a login first or that may be a tab, a link or a module takes `go`.
 */
export const openPage = (path: string, query: object = {}, handover?: unknown) =>
  navigateTo(withQuery(path, query), { handover }).catch(reportFailedMove)

/** The same, in place of the current page. */
export const replacePage = (path: string, query: object = {}) =>
  redirectTo(withQuery(path, query)).catch(reportFailedMove)

/** Closes every page and starts anew on this one. */
export const restartOn = (path: string) => reLaunch(path).catch(reportFailedMove)

/** Shows a tab page as it was left. */
export const openTab = (path: string) => switchTab(path).catch(() => restartOn(path))

export const redirect = (target: RouteTarget, query: object = {}) => go(target, query, { redirect: true })

/** Leaves the current page; the home page takes the place of one that has none below it. */
export const back = () => void navigateBack().catch(reportFailedMove)

/** Whether a page lies below the uppermost one. */
export const hasHistory = () => getCurrentPages().length > 1

/** Goes back, or starts anew on this page when none lies below or that one does not open. */
export const backOr = (path: string) => (hasHistory() ? navigateBack().catch(() => restartOn(path)) : restartOn(path))

export function getCurrentRoute() {
  const page = currentPage()
  return page && { ...routeTable.get(page.path), path: page.path, fullPath: page.url, query: page.query }
}

export const toLogin = () => goLogin()

/** Opens the error page, in review mode too. A later error takes the place of one that is showing. */
export function error(errCode: 'NetworkError' | 'EnvError' | 'TemplateError' | (string & {}), errMsg?: string) {
  const open = currentPage()?.path === ERROR_PAGE ? redirectTo : navigateTo
  return open(withQuery(ERROR_PAGE, { errCode, errMsg })).catch(reportFailedMove)
}

export const $router = { go, redirect, back, hasHistory, getCurrentRoute, toLogin, error }
