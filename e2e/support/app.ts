import type { Page } from '@playwright/test'
import type { backendControls } from '../../sandbox/backend/core/client'
import { readStorage, writeStorage } from './storage'
import { touch } from './touch'

/**
 * What a page's boundary or loader has caught, and what the content policy has refused. A handler in hostile rich text
 * is reported as soon as that is parsed for cleaning, and does not count.
 */
const FAULT = /^\[(Pages\] Uncaught|Load\])|^(?!.*inline event handler).*Content Security Policy/

/** A finger along the screen's left edge, from one height to another. */
const drag = (page: Page, from: number, to: number) =>
  touch(page, ...[0, 1, 2, 3, 4, 5, 6].map(step => [{ x: 8, y: from + ((to - from) * step) / 6 }]))

export function appDriver(page: Page, backend: ReturnType<typeof backendControls>) {
  /** The uppermost page. Covered pages stay in the document, so look for everything through this. */
  const top = page.locator('.page:not([inert])')
  /** What stands in for a page until its code is here. */
  const frame = page.getByRole('progressbar', { name: '正在打开页面' })
  const setStorage = (key: string, value: unknown) => writeStorage(page, `voltara:${key}`, value)

  const uncaught: string[] = []
  page.on('pageerror', error => uncaught.push(error.stack ?? error.message))
  page.on('console', entry => FAULT.test(entry.text()) && uncaught.push(entry.text()))

  return {
    top,
    frame,
    /** What the app has thrown since the last look. A test that provokes an error takes it, or it fails. */
    takeUncaught: () => uncaught.splice(0),
    toast: page.locator('[role=status] > .v-toast'),
    /** The dialog of `showModal`. */
    dialog: page.getByRole('alertdialog'),
    setStorage,
    getStorage: (key: string) => readStorage(page, `voltara:${key}`),

    /** Starts the app at this address, and waits until the page itself is there. */
    async open(url = '/') {
      // The app may just be stepping off the history entry that caught Back for a popup, which cancels a visit.
      await page.goto(url).catch(error => {
        if (!String(error).includes('ERR_ABORTED')) throw error
        return page.goto(url)
      })
      await top.waitFor()
      await frame.waitFor({ state: 'hidden' })
    },

    /**
     * For a reload right after a popup has closed: the app's step off the history entry that caught Back for it would
     * cancel that. While a popup is open, there is no such step to wait for.
     */
    async reload() {
      await page.waitForFunction(() => !history.state?.isSpare)
      await page.reload()
    },

    /** Goes somewhere inside the running app, through the router. */
    go: (target: string) => page.evaluate(target => window.workbench.go(target), target),

    /**
     * Call it before `open`: the app then starts with a session of this member (10001 when absent). The member has read
     * every notice unless told otherwise, because unread ones cover the home page.
     */
    async signIn(memberId?: number | string, { hasUnreadNotices = false } = {}) {
      if (!hasUnreadNotices) await backend.control('readAllNotices', { memberId })
      const { accessToken, refreshToken, userId } = await backend.openSession(memberId)
      await setStorage('member-id', userId)
      await setStorage('token', accessToken)
      await setStorage('refresh-token', refreshToken)
    },

    scrollToEnd: () => top.locator('.page-scroll').evaluate(scroller => scroller.scrollTo(0, scroller.scrollHeight)),

    pullDown: () => drag(page, 200, 440),

    pullUp: () => drag(page, 440, 200),
  }
}
