import { usePage } from '@/kit/pages'
import { go } from '@/tamsel/router'
import { loginPageUrl } from '@/tamsel/router/login'
import { useUserStore } from '@/tamsel/stores/user'

/**
 * For pages that send a visitor to the login page instead of opening the popup. `returnTarget` makes the sanitised
 * address to come back to from the page's own. Both answers resolve whether somebody is signed in.
 *
 *     const guard = useLoginGuard(sanitizeMovieRedirect)
 *     const order = useLoad(readOrder, { member: true, onVisitor: guard.ensureLogin })
 */
export function useLoginGuard(returnTarget: (url: string) => string) {
  const page = usePage()
  const user = useUserStore()
  let hasAsked = false

  /** Opens the login page only once: going back from there shows this page, which would open it again, endlessly. */
  async function ensureLogin() {
    await user.restoreNativeSession()
    if (user.isLogin) {
      hasAsked = false
      return true
    }
    if (!hasAsked && page.isTop) {
      hasAsked = true
      go(loginPageUrl(returnTarget(page.url)))
    }
    return false
  }

  /** For the user's own tap, which may always open it. */
  function askAgain() {
    hasAsked = false
    return ensureLogin()
  }

  return { ensureLogin, askAgain }
}
