// Where the login page leads afterwards. The return target comes from the address, so it is used only as far as a
// sanitiser lets it through.
import { getCurrentPages, navigateBack, reLaunch, splitAddress, switchTab } from '@/kit/pages'
import { removeStorage } from '@/kit/storage'
import { go } from '@/tamsel/router'
import { CART_PAGE, HOME_PAGE, LOGIN_PAGE, RECHARGE_PAGE, USER_CENTER_PAGE } from '@/tamsel/router/paths'
import {
  sanitizeBenefitRedirect,
  sanitizeLoginFrom,
  sanitizeModuleRedirect,
  sanitizeMovieRedirect,
  sanitizeRechargeRedirect,
  sanitizeStudioRedirect,
} from '@/tamsel/router/return-targets'
import { closeAuthModal } from '@/tamsel/stores/modal'

/** `Rurl` is the AI studio's own return target. Giving up doesn't lead there: the page would only ask again. */
export type LoginQuery = Record<'from' | 'loginFrom' | 'type' | 'Rurl', string>

export function returnTargetOf({ from, loginFrom, type }: Partial<LoginQuery>) {
  const target = from || (loginFrom === 'cart' ? CART_PAGE : '')
  const namesRechargeTab = sanitizeRechargeRedirect(target) === RECHARGE_PAGE && (type === '1' || type === '2')
  return namesRechargeTab ? `${RECHARGE_PAGE}?type=${type}` : target
}

/** The page to start anew on after a login, and the native module to open over it. */
export function landingAfterLogin(target: string, studioTarget?: string): { page: string; module?: string } {
  const page = sanitizeRechargeRedirect(target) || sanitizeBenefitRedirect(target) || sanitizeMovieRedirect(target)
  if (page) return { page }
  const module = sanitizeModuleRedirect(target)
  if (module) return { page: HOME_PAGE, module }
  return { page: sanitizeStudioRedirect(studioTarget) || HOME_PAGE }
}

export function landingWithoutLogin(target: string) {
  if (sanitizeModuleRedirect(target)) return HOME_PAGE
  const page = sanitizeMovieRedirect(target) || sanitizeLoginFrom(target)
  return page && page !== LOGIN_PAGE ? page : USER_CENTER_PAGE
}

/** The login page was opened from there, so what has been typed or chosen on that page is still there too. */
const liesBelow = (page: string) => getCurrentPages().at(-2)?.path === splitAddress(page)[0]

const restartOn = (page: string) =>
  reLaunch(page)
    .catch(() => reLaunch(HOME_PAGE))
    .catch(error => console.error('[Login Navigation] No page opened', error))

export async function leaveAfterLogin(target: string, studioTarget?: string) {
  const { page, module } = landingAfterLogin(target, studioTarget)
  removeStorage('returnUrl')
  closeAuthModal()
  await (liesBelow(page) ? navigateBack().catch(() => restartOn(page)) : restartOn(page))
  if (module) go(module)
}

/** For a login page with nothing below it. */
export function leaveLoginPage(target: string) {
  const page = landingWithoutLogin(target)
  return page === CART_PAGE || page === USER_CENTER_PAGE
    ? switchTab(page).catch(() => restartOn(page))
    : restartOn(page)
}
