// The login page leads back to the address that is left for it under "Rurl".
import { navigateTo } from '@/kit/pages'
import { offerStorage } from '@/kit/storage'
import { useExit } from '@/tamsel/composables/use-exit'
import { toast } from '@/tamsel/helper/toast'
import { replacePage } from '@/tamsel/router'
import { LOGIN_PAGE } from '@/tamsel/router/paths'

const openLoginPage = () => navigateTo(LOGIN_PAGE).catch(() => replacePage(LOGIN_PAGE))

/** Says why a login is needed, and a moment later leads to the login page. */
export function useLoginDetour() {
  const exit = useExit()

  return (message: string, returnAddress: string, afterMs = 300) => {
    offerStorage('Rurl', returnAddress)
    toast(message)
    exit.leaveAfter(afterMs, openLoginPage)
  }
}
