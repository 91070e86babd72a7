// An error in a page's code stays that page's own trouble: it is logged, and the page gives way to a retry.
import { onErrorCaptured } from 'vue'
import { KitError } from '../error'
import type { Page } from './page'

/** Vue names where an error arose in words while developing, and by number in a build. */
const LEAVES_PAGE_WHOLE = /watcher|event handler|#runtime-[2-6]$/
const LAZY_COMPONENT = /async component loader|#runtime-13$/

export function reportPageError(page: Page, error: unknown, { breaksPage = true } = {}) {
  // A call that wants a login rejects with something other than an error; the login popup has said it all.
  if (!(error instanceof Error)) return
  console.error(`[Pages] Uncaught in ${page.path}`, error)
  if (breaksPage && !(error instanceof KitError)) page.hasThrown = true
}

export function useBoundary(page: Page) {
  onErrorCaptured((error, _component, origin) => {
    // A piece whose file has not arrived is a matter of the line, and whoever asked for it says so.
    if (LAZY_COMPONENT.test(origin)) return true
    reportPageError(page, error, { breaksPage: !LEAVES_PAGE_WHOLE.test(origin) })
    return false
  })
}
