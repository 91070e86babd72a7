// What happens at launch and on every return to the foreground. No failure here stops the app or reaches the user.

import { afterNextPaint } from '@/kit/app'
import { reLaunch } from '@/kit/pages'
import { refreshReviewMode } from '@/tamsel/config/mall-review'
import { refreshRuntimeDomains } from '@/tamsel/platform/runtime-config'
import { startPlatform } from '@/tamsel/platform/start'
import { restoreSystemBars } from '@/tamsel/platform/system-bars'
import { HOME_PAGE } from '@/tamsel/router/paths'
import { useUserStore } from '@/tamsel/stores/user'
import { fillStores } from './app'
import { installNativeMedia, keepHostConfigured } from './host'
import { reportStartupPermissions } from './permissions'
import {
  dismissQuestionsWithTheirMember,
  dropStoredHandovers,
  followOtherTabs,
  forgetHandoversWithTheirMember,
} from './session'
import { checkUpdateAsPageShows, checkUpdateInForeground } from './updates'

const logAs = (text: string) => (error: unknown) => console.error(text, error)

/** Finds a healthy line to the backend. When that fails, the stored line stays in use. */
export const initRuntime = () => refreshRuntimeDomains().catch(logAs('[Runtime Init] INITIALIZATION_FAILED'))

export const initApp = () => fillStores().catch(logAs('[App Init] INITIALIZATION_FAILED'))

/** Pages load meanwhile. An app launched in review mode leaves the host unconfigured for as long as it runs. */
export async function onLaunch() {
  followOtherTabs()
  dismissQuestionsWithTheirMember()
  forgetHandoversWithTheirMember()
  dropStoredHandovers()
  installNativeMedia()
  startPlatform().catch(logAs('[Platform] START_FAILED'))
  // Before the first frame, because home's banners wait for the line. So may the review check: at a first start only the
  // built-in host is known, and that may be silent.
  const runtime = initRuntime()
  const isUnderReview = await refreshReviewMode()
  if (isUnderReview) reLaunch(HOME_PAGE).catch(logAs('[Mall Review] RELAUNCH_FAILED'))

  await afterNextPaint()
  if (!isUnderReview) reportStartupPermissions().catch(logAs('[Startup Permissions] STARTUP_PERMISSION_FAILED'))
  await runtime
  if (!isUnderReview) keepHostConfigured()
  await initApp()
}

export function onForeground() {
  // First of all: the page that shows again must not act for a member who has left.
  useUserStore().followOtherTabs()
  void refreshReviewMode()
  restoreSystemBars()
  void restoreSession()
  checkUpdateInForeground()
  refreshRuntimeDomains().catch(error => console.warn('[Runtime Config] 回前台刷新失败，继续使用已验证线路', error))
}

export function onEveryPageShow() {
  restoreSystemBars()
  checkUpdateAsPageShows()
}

/** The user may have signed in inside a native module meanwhile. */
async function restoreSession() {
  const user = useUserStore()
  if (user.isLogin) return
  await user.restoreNativeSession().catch(() => {})
  if (user.isLogin) await user.loginAfter()
}
