import { currentPage, navigateTo, reLaunch, reportFailedMove } from '@/kit/pages'
import { withQuery } from '@/tamsel/helper/query'
import { closeAuthModal } from '@/tamsel/stores/modal'
import { CART_PAGE, LOGIN_PAGE } from './paths'

/** The login page's address for a return target that has been sanitised; the plain page when there is none. */
export const loginPageUrl = (from: string) =>
  withQuery(LOGIN_PAGE, { loginFrom: from === CART_PAGE ? 'cart' : undefined, from: from || undefined })

/** Opens the login page: at the given address, else with the current page as its return target. */
export function goLogin(url = '') {
  closeAuthModal()
  const here = currentPage()?.path ?? ''
  if (!url && here === LOGIN_PAGE) return
  const target = url || loginPageUrl(here)
  navigateTo(target)
    .catch(() => reLaunch(target))
    .catch(reportFailedMove)
}
